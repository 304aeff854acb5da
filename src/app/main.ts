import "../ui/theme.css";
import { removeFirstCards, showFirstCards } from "./firstCards";

/** The first cards go before the app that follows them, but not for long when the network is slow. */
const HEAD_START_MS = 100;

start().catch((failure: unknown) => {
  // Part of the app's code may be lost. The page holds a message for that, with a retry.
  document.documentElement.dataset.lost = "";
  throw failure;
});

async function start(): Promise<void> {
  setTimeout(beginDownload, HEAD_START_MS);
  await showFirstCards();
  const { bootstrapApp } = await import("./bootstrapApp");
  await bootstrapApp();
  removeFirstCards();
}

/** The build names the files of the app in the page. While developing there are none. */
function beginDownload(): void {
  const files = document.querySelector<HTMLTemplateElement>("#app-files");
  if (files) document.head.append(files.content);
}
