import "../ui/theme.css";
import { addPolyfills } from "../platform/polyfills";
import { type SharedKind, sharedPost } from "../posts/share/sharedPost";
import { showFirstCards } from "./firstCards";
import { showSharedPost } from "./showSharedPost";
import { firstScreen } from "./firstScreen";

start().catch((failure: unknown) => {
  // Some of the app's files may be missing. index.html has a message with a retry button for this.
  document.documentElement.dataset.cover = "lost";
  throw failure;
});

async function start(): Promise<void> {
  addPolyfills();
  if (!CSS.supports("color", "light-dark(#000, #fff)"))
    void import("../ui/polyfillLightDark").then(({ polyfillLightDark }) => polyfillLightDark());
  if (sharedPost) {
    await showSharedPost(sharedPost);
    beginDownload(sharedPost.kind);
  } else await showFirstCards();
  const { bootstrapApp } = await import("./bootstrapApp");
  await bootstrapApp();
  firstScreen.remove();
}

/**
 * Starts loading the files of the app and of the shared post's page. The build lists them in templates in
 * index.html, which don't exist with `npm run dev`.
 */
function beginDownload(kind: SharedKind): void {
  for (const part of ["app", kind]) {
    const files = document.querySelector<HTMLTemplateElement>(`#${part}-files`);
    if (files) document.head.append(files.content);
  }
}
