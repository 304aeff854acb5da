import styles from "./LoadingPage.module.css";
import { LoadingView } from "./LoadingView";
import { TitleBar } from "./TitleBar";

/** What the page will stand on: a class of `LoadingPage.module.css`. */
export type Ground = "white" | "grey" | "tinted" | "red" | "black";

/** A page without its content, so that the user sees at once that it opens, and can go back. */
export const LoadingPage = ({ ground }: { ground: Ground }) => (
  <main className={styles[ground]}>
    <TitleBar />
    <LoadingView />
  </main>
);
