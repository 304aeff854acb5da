import { type ComponentType, type ReactElement, useLayoutEffect, useState } from "react";
import { usePage } from "../kernel/PageContext";
import { pages } from "../kernel/PageStack";
import { tapGuard } from "../kernel/TapGuard";
import { LoadingView } from "./LoadingView";

/** A module whose only export is a component. */
export type PageFile<Props> = Readonly<Record<string, ComponentType<Props>>>;

type LazyPage<Props> = ComponentType<Props> & {
  prefetch(): Promise<void>;
};

/** Unlike React's `lazy`, shows `loading` only until the code is there, and not for at least 300 ms. */
export function lazyPage<Props extends object>(
  load: () => Promise<PageFile<Props>>,
  loading: ReactElement = <LoadingView />,
): LazyPage<Props> {
  let loaded: ComponentType<Props> | undefined;

  async function prefetch(): Promise<void> {
    loaded ??= Object.values(await load())[0];
  }

  function LazyPage(props: Props) {
    const page = usePage();
    const [Page, setPage] = useState(() => loaded);
    useLayoutEffect(() => {
      if (loaded) return;
      prefetch().then(
        () => {
          setPage(() => loaded);
          if (!pages.isCovered(page)) tapGuard.noteChange();
        },
        // Thrown while rendering, so that the page's error boundary shows the failure.
        (failure: unknown) =>
          setPage(() => {
            throw failure;
          }),
      );
    }, [page]);

    return Page ? <Page {...props} /> : loading;
  }
  return Object.assign(LazyPage, { prefetch });
}
