/*
 * Starts the app in a fixed order. Storage and the session's token come first, since the settings
 * and the listeners after them read from there. Then the pages get their routes and history, links
 * and consent are set up, and only then is the app rendered. Work that can wait is left to
 * settleIn, which runs once a page of the app itself is showing, and its heavier chores wait 3
 * seconds more.
 */
import { when } from "mobx";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { hostedLogin } from "../api/HostedLogin";
import { session } from "../api/Session";
import { sendUnsentPictures } from "../chat/sendUnsentPictures";
import { BrowserHistory } from "../kernel/BrowserHistory";
import { bestEffort } from "../kernel/bestEffort";
import { pages } from "../kernel/PageStack";
import { RouteTable } from "../kernel/RouteTable";
import { isPublishing } from "../posts/publish/PublishTask";
import { appLifecycle } from "../platform/appLifecycle";
import { errorCatcher } from "../services/ErrorCatcher";
import { GStorage } from "../storage/GStorage";
import { askToLeave } from "../ui/form/askToLeave";
import { App } from "./App";
import { buildCoveredPages } from "./buildCoveredPages";
import { fetchNextPages } from "./fetchNextPages";
import { followSettings } from "./followSettings";
import { answerLoginRequests } from "./answerLoginRequests";
import { forgetOnSignOut } from "./forgetOnSignOut";
import { keepForOffline } from "./keepForOffline";
import { sharedPost } from "../posts/share/sharedPost";
import { adoptSharedAddress } from "./links/adoptSharedAddress";
import { startLinks } from "./links/startLinks";
import { consentGate } from "./consentGate";
import { SharePage } from "./routes/nearPages";
import { notFound, routes } from "./routes/routes";
import { shareLoginWithTabs } from "./shareLoginWithTabs";

const STORAGE_PATIENCE_MS = 20_000;
const CHORES_AFTER_MS = 3000;

export async function bootstrapApp(): Promise<void> {
  // Installed before anything else, so that errors while storage opens are caught too.
  errorCatcher.install(window);
  const opening = Promise.all([GStorage.init(), session.restoreV2AccessToken()]);
  await Promise.all([offerRetryIfStuck(opening), prefetchSharedPage()]);
  await followSettings();
  shareLoginWithTabs();
  answerLoginRequests();
  forgetOnSignOut();
  adoptSharedAddress();
  pages.start(new RouteTable(routes, notFound), new BrowserHistory(), askToLeave);
  // Sets the present state by hand, so that it holds before the first change is observed.
  pages.setInFront(appLifecycle.state === "resumed");
  appLifecycle.observe((state) => pages.setInFront(state === "resumed"));
  startLinks();
  consentGate.onInit();

  const root = createRoot(document.getElementById("root")!);
  // Rendered synchronously, so that no empty frame shows between the first screen and the app's own page.
  flushSync(() => root.render(<App />));
  when(() => !pages.isOutsideApp, settleIn);
  // Loads the publish queue as soon as it has posts, such as those left over when the app was closed.
  when(isPublishing, () => void import("../posts/publish/publishQueue"));
}

/**
 * Waits for storage however long it takes, but after 20 seconds marks the document as "stuck". If
 * opening fails, the error goes on to bootstrapApp and the start ends there.
 */
async function offerRetryIfStuck(opening: Promise<unknown>): Promise<void> {
  const { dataset } = document.documentElement;
  // With ??= a cover that is already set keeps its value.
  const offer = setTimeout(() => (dataset.cover ??= "stuck"), STORAGE_PATIENCE_MS);
  await opening.finally(() => clearTimeout(offer));
  // Storage opened late after all, so the mark goes; a cover with another value stays.
  if (dataset.cover === "stuck") delete dataset.cover;
}

async function prefetchSharedPage(): Promise<void> {
  // Has the code of a shared post's page ready before the first render, which is synchronous.
  if (sharedPost) await SharePage[sharedPost.kind].prefetch();
}

function settleIn(): void {
  void buildCoveredPages();
  bestEffort(fetchNextPages());
  keepForOffline();
  // Keeps these chores from competing with the first page for network and processor.
  setTimeout(() => {
    void lookForUpdate();
    bestEffort(deleteLeftovers());
    void saveScripts();
    bestEffort(sendUnsentPictures());
    hostedLogin.endFormer();
  }, CHORES_AFTER_MS);
}

async function lookForUpdate(): Promise<void> {
  const { appUpdate } = await import("../services/update/appUpdate");
  await appUpdate.checkQuietly();
}

async function deleteLeftovers(): Promise<void> {
  const { postFiles } = await import("../media/postFiles");
  await postFiles.deleteUnused();
}

async function saveScripts(): Promise<void> {
  const { saveWaitingScripts } = await import("../scripts/openScript");
  saveWaitingScripts();
  // Runs again for each new person, since the call above covers only the one present now.
  session.onPersonChange(saveWaitingScripts);
}
