/*
 * Shows the script creation page to a person who is logged in, and a login hint otherwise.
 * `Creation` makes the controller and chooses between loading view, error with retry, and content,
 * depending on `studio` and `error`. `Halves` lays out chat and preview side by side or as two
 * tabs, following a media query that React subscribes to.
 */
import { observer } from "mobx-react-lite";
import { useSyncExternalStore } from "react";
import { useLeaveGuard, usePage, usePageController } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import type { ScriptVisit } from "../../../scripts/scriptPages";
import { useScriptOnShow } from "../../../scripts/useScriptOnShow";
import { DefaultGradientBackground } from "../../../ui/DefaultGradientBackground";
import { LoadingView } from "../../../ui/LoadingView";
import { LoginFirstPage } from "../../../ui/LoginFirstPage";
import { LoadFailed } from "../../../ui/NoData";
import { SwipePager } from "../../../ui/SwipePager";
import { Tabs } from "../../../ui/Tabs";
import { TitleBar } from "../../../ui/TitleBar";
import { ChatArea } from "./chat/ChatArea";
import { mayLeave } from "./LeaveDialog";
import { PostProductionButton } from "./PostProductionButton";
import { ScriptPreview } from "./preview/ScriptPreview";
import { ScriptCreationController, type Studio } from "./ScriptCreationController";
import styles from "./ScriptCreationPage.module.css";
import { ScriptMenu } from "./ScriptMenu";
import { useOwnPage } from "../../../ui/useOwnPage";

export const ScriptCreationPage = observer((visit: ScriptVisit) =>
  useOwnPage() ? (
    <Creation {...visit} />
  ) : (
    <LoginFirstPage title="剧本创作" text="登录后，和AI一起写剧本" />
  ),
);

const Creation = observer((visit: ScriptVisit) => {
  const page = usePage();
  // The controller reports the script's id through `pages.keep`, which stores it for this page's
  // entry.
  const creation = usePageController(
    () => new ScriptCreationController(visit, (kept) => pages.keep(page, kept)),
  );
  const { studio, error } = creation;
  useScriptOnShow(studio?.work);
  // Before the script is loaded there is nothing to lose, so leaving is free. Afterwards
  // `mayLeave` decides from the editor's state.
  useLeaveGuard(() => !studio || mayLeave(studio.editor));

  return (
    <DefaultGradientBackground>
      <TitleBar title="剧本创作">
        {studio && <ScriptMenu creation={creation} studio={studio} />}
      </TitleBar>
      {studio && <Halves creation={creation} studio={studio} />}
      {!studio && !error && <LoadingView />}
      {!studio && error !== undefined && (
        <LoadFailed error={error} onRetry={() => void creation.load()} />
      )}
    </DefaultGradientBackground>
  );
});

const Halves = observer((props: { creation: ScriptCreationController; studio: Studio }) => {
  const { creation } = props;
  const isWide = useIsWide();
  const chat = <ChatArea {...props} />;
  const preview = (
    <div className={styles.script}>
      <ScriptPreview {...props} />
      <PostProductionButton studio={props.studio} hasLabel={isWide} />
    </div>
  );
  // Side by side, both halves are visible and `currentTabIndex` has no effect on the layout.
  if (isWide)
    return (
      <div className={styles.halves}>
        {chat}
        {preview}
      </div>
    );

  // Tapping a tab and swiping both go through `showTab`, so they can't disagree. Titles and pages
  // must stay in the order of `CHAT` and `SCRIPT`.
  return (
    <>
      <Tabs
        className={styles.tabs}
        titles={["对话", "剧本"]}
        index={creation.currentTabIndex}
        onSelect={(index) => creation.showTab(index)}
      />
      <SwipePager
        index={creation.currentTabIndex}
        onIndexChange={(index) => creation.showTab(index)}
        pages={[
          { key: "chat", build: () => chat },
          { key: "script", build: () => preview },
        ]}
      />
    </>
  );
});

/** Wide enough for the chat and the preview side by side. */
const wide = window.matchMedia("(width > 800px)");

/**
 * The limit is exclusive: 800px still gives tabs, 801px gives two halves.
 */
function useIsWide(): boolean {
  return useSyncExternalStore(subscribe, () => wide.matches);
}

/**
 * Stands outside the component so that it stays the same function; a new one per render would make
 * React subscribe again each time.
 */
function subscribe(onChange: () => void): () => void {
  wide.addEventListener("change", onChange);
  return () => wide.removeEventListener("change", onChange);
}
