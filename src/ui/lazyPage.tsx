import { type ComponentType, useLayoutEffect, useState } from "react";
import { tapGuard } from "../kernel/TapGuard";
import { LoadingView } from "./LoadingView";

/** Pages stand alone in their files. */
export type PageFile<Props> = Readonly<Record<string, ComponentType<Props>>>;

type LazyPage<Props> = ComponentType<Props> & {
  /** Loads the code ahead of time: the page then arrives complete. */
  prefetch(): Promise<void>;
};

/**
 * A page whose code is loaded when it is first opened. Unlike React's `lazy`, which keeps the waiting
 * view for 300 ms whatever happens, it shows the page as soon as the code is there.
 */
export function lazyPage<Props extends object>(
  load: () => Promise<PageFile<Props>>,
): LazyPage<Props> {
  let loaded: ComponentType<Props> | undefined;

  async function prefetch(): Promise<void> {
    loaded ??= Object.values(await load())[0];
  }

  function LazyPage(props: Props) {
    const [Page, setPage] = useState(() => loaded);

    useLayoutEffect(() => {
      if (loaded) return;
      prefetch().then(
        () => {
          setPage(() => loaded);
          tapGuard.noteChange();
        },
        // Thrown where the page would be, so that its frame can tell.
        (failure: unknown) =>
          setPage(() => {
            throw failure;
          }),
      );
    }, []);

    return Page ? <Page {...props} /> : <LoadingView />;
  }
  return Object.assign(LazyPage, { prefetch });
}
