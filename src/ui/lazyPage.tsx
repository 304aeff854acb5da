import { type ComponentType, useLayoutEffect, useState } from "react";
import { tapGuard } from "../kernel/TapGuard";
import { type Ground, LoadingPage } from "./LoadingPage";
import { LoadingView } from "./LoadingView";

/** A module whose only export is a component. */
export type PageFile<Props> = Readonly<Record<string, ComponentType<Props>>>;

type LazyPage<Props> = ComponentType<Props> & {
  prefetch(): Promise<void>;
};

/**
 * The page shows as soon as its code is there, whereas React's `lazy` shows the loading view for at least 300
 * ms. Until then, a back button stands on the `ground`, which only whole pages have.
 */
export function lazyPage<Props extends object>(
  load: () => Promise<PageFile<Props>>,
  ground?: Ground,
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
        // Thrown while rendering, so that the page's error boundary shows the failure.
        (failure: unknown) =>
          setPage(() => {
            throw failure;
          }),
      );
    }, []);

    if (Page) return <Page {...props} />;
    return ground ? <LoadingPage ground={ground} /> : <LoadingView />;
  }
  return Object.assign(LazyPage, { prefetch });
}
