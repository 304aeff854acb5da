import "../ui/theme.css";
import { addPolyfills } from "../platform/polyfills";
import { type SharedKind, sharedPost } from "../posts/share/sharedPost";
import { showFirstCards } from "./firstCards";
import { showSharedPost } from "./showSharedPost";
import { firstScreen } from "./firstScreen";

start().catch((failure: unknown) => {
  // Part of the app's code may be lost. The page holds a message for that, with a retry.
  document.documentElement.dataset.cover = "lost";
  throw failure;
});

async function start(): Promise<void> {
  addPolyfills();
  if (!CSS.supports("color", "light-dark(#000, #fff)"))
    void import("../ui/paintWithoutPairs").then(({ paintWithoutPairs }) => paintWithoutPairs());
  if (sharedPost) {
    await showSharedPost(sharedPost);
    beginDownload(sharedPost.kind);
  } else await showFirstCards();
  const { bootstrapApp } = await import("./bootstrapApp");
  await bootstrapApp();
  firstScreen.remove();
}

/** The build names the files of the app, and of the pages for shared posts. While developing there are none. */
function beginDownload(kind: SharedKind): void {
  for (const part of ["app", kind]) {
    const files = document.querySelector<HTMLTemplateElement>(`#${part}-files`);
    if (files) document.head.append(files.content);
  }
}
