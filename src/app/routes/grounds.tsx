import { lazyPage, type PageFile } from "../../ui/lazyPage";
import { type Ground, LoadingPage } from "../../ui/LoadingPage";

/**
 * `white` and the others are named after the background of their pages, which shows with a back button while
 * a page's code is loading.
 */
const pagesOn =
  (ground: Ground) =>
  <Props extends object>(load: () => Promise<PageFile<Props>>) =>
    lazyPage(load, <LoadingPage ground={ground} />);

export const white = pagesOn("white");
export const grey = pagesOn("grey");
export const tinted = pagesOn("tinted");
export const red = pagesOn("red");
export const black = pagesOn("black");
