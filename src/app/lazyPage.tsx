import { type ComponentType, useLayoutEffect, useState } from "react";
import { LoadingView } from "../ui/LoadingView";

/**
 * A page whose code is loaded when it is first opened. Unlike React's `lazy`, which keeps the waiting
 * view for 300 ms whatever happens, it shows the page as soon as the code is there.
 */
export function lazyPage<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
): ComponentType<Props> {
  let loaded: ComponentType<Props> | undefined;

  return function LazyPage(props: Props) {
    const [Page, setPage] = useState(() => loaded);

    useLayoutEffect(() => {
      if (loaded) return;
      load().then(
        (page) => setPage(() => (loaded = page)),
        // Thrown where the page would be, so that its frame can tell.
        (failure: unknown) =>
          setPage(() => {
            throw failure;
          }),
      );
    }, []);

    return Page ? <Page {...props} /> : <LoadingView />;
  };
}
