/*
 * Lays out the result page around one `ResultController`, which lives as long as the page. The
 * controller gets a `keep` that writes to this page's entry in the page stack, which is what a
 * reload opens. The components read the controller's state and call its methods, but hold no state
 * of their own. `Works` shows the waiting, the failure or the works, while the title bar saves and
 * the footer leads to the form or publishes.
 */
import { observer } from "mobx-react-lite";
import { readRecipe } from "../../../generation/recipe";
import type { ResultVisit } from "../../../generation/resultPage";
import { usePage, usePageController } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { Icon, type IconName } from "../../../ui/Icon";
import { TitleBar } from "../../../ui/TitleBar";
import { shapeOf } from "../../../generation/GenerationModel";
import { ResultController } from "./ResultController";
import styles from "./ResultPage.module.css";
import { useOwnPage } from "../../../ui/useOwnPage";
import { Works } from "./Works";

export const ResultPage = observer(({ visit }: { visit: ResultVisit }) => {
  const page = usePage();
  const result = usePageController(
    () => new ResultController(visit, (kept) => pages.keep(page, kept)),
  );
  useOwnPage();
  // Both footer buttons use this, so generating again also goes through the form and sends nothing
  // by itself. A visit from the assets opens a form filled from its work; any other visit just
  // closes this page.
  const openForm = () => (visit.isFromAssets ? void result.edit() : pages.remove(page));

  return (
    <main className={styles.page}>
      <TitleBar title={result.isVideo ? "视频生成结果" : "图片生成结果"}>
        <SaveButton result={result} />
      </TitleBar>
      <div className={styles.scroller}>
        <div className={styles.column}>
          <Facts visit={visit} />
          <Works result={result} />
          {visit.prompt && <p className={styles.prompt}>{visit.prompt}</p>}
        </div>
      </div>
      <footer className={styles.footer}>
        <Act icon="write" label="重新编辑" onClick={openForm} />
        <Act icon="refresh" label="重新生成" onClick={openForm} />
        <Act
          icon="share"
          label="立即发布"
          isMain
          disabled={result.works.length === 0}
          onClick={() => result.publish()}
        />
      </footer>
    </main>
  );
});

/**
 * An observer of its own, so that progress redraws this button and not the whole page.
 * `pathLength` makes the circle's length 1, so a `saved` of 0.25 draws a quarter of the ring.
 */
const SaveButton = observer(({ result }: { result: ResultController }) => (
  <button
    type="button"
    className={styles.save}
    aria-label="保存到相册"
    disabled={result.isSaving}
    onClick={() => void result.save()}
  >
    <Icon name="download" size={22} />
    {result.isSaving && (
      <svg aria-hidden viewBox="0 0 28 28">
        <circle cx="14" cy="14" r="13" pathLength="1" strokeDasharray={`${result.saved} 1`} />
      </svg>
    )}
  </button>
));

function Facts({ visit: { kind, recipe } }: { visit: ResultVisit }) {
  const { duration, resolution, ratio } = readRecipe(recipe).settings;
  // Pictures show their ratio alone. A missing duration or resolution gives an empty entry, which
  // is filtered out below.
  const facts = kind === "video" ? [duration && `${duration}秒`, sharpnessOf(resolution)] : [];
  return (
    <p className={styles.facts}>
      {kind === "video" ? "AI视频" : "AI图片"}
      <small>（比例：{shapeOf(ratio) || "3:4"}）</small>
      {facts.filter(Boolean).map((fact) => (
        <span key={fact}>{fact}</span>
      ))}
    </p>
  );
}

/** Gives "720P" for "720p" and "1280x720". */
function sharpnessOf(resolution = ""): string {
  // `slice(1)` drops the whole match and leaves the two sides. The smaller one counts, so
  // "720x1280" also gives "720P".
  const sides = /(\d+)\s*x\s*(\d+)/i.exec(resolution)?.slice(1).map(Number);
  return sides ? `${Math.min(...sides)}P` : resolution.toUpperCase();
}

interface ActProps {
  icon: IconName;
  label: string;
  isMain?: boolean;
  disabled?: boolean;
  onClick: () => void;
}

function Act({ icon, label, isMain = false, disabled = false, onClick }: ActProps) {
  return (
    <button type="button" data-main={isMain} disabled={disabled} onClick={onClick}>
      <Icon name={icon} size={18} />
      {label}
    </button>
  );
}
