import { type ComponentType, useLayoutEffect, useState } from "react";
import { LoadingView } from "../ui/LoadingView";

/** Pages stand alone in their files. */
type PageFile<Props> = Readonly<Record<string, ComponentType<Props>>>;

/**
 * A page whose code is loaded when it is first opened. Unlike React's `lazy`, which keeps the waiting
 * view for 300 ms whatever happens, it shows the page as soon as the code is there.
 */
export function lazyPage<Props extends object>(
  load: () => Promise<PageFile<Props>>,
): ComponentType<Props> {
  let loaded: ComponentType<Props> | undefined;

  return function LazyPage(props: Props) {
    const [Page, setPage] = useState(() => loaded);

    useLayoutEffect(() => {
      if (loaded) return;
      load().then(
        (file) => setPage(() => (loaded = Object.values(file)[0])),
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
