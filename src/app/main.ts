import "../ui/theme.css";
import { addPolyfills } from "../platform/polyfills";
import { type SharedKind, sharedPost } from "../posts/share/sharedPost";
import { showFirstCards } from "./firstCards";
import { showSharedPost } from "./showSharedPost";
import { firstScreen } from "./firstScreen";

start().catch((failure: unknown) => {
  // Probably some of the app's files haven't loaded. Shows the message with a retry button from index.html.
  document.documentElement.dataset.cover = "lost";
  throw failure;
});

async function start(): Promise<void> {
  // Over plain http, browsers have neither the locks nor the encryption that the app needs.
  if (!isSecureContext) return void (document.documentElement.dataset.cover = "insecure");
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

/** Starts loading the files of the app and of the shared post's page. The build lists them in index.html. */
function beginDownload(kind: SharedKind): void {
  for (const part of ["app", kind]) {
    const files = document.querySelector<HTMLTemplateElement>(`#${part}-files`);
    if (files) document.head.append(files.content);
  }
}
