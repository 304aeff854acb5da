/*
 * Lays out the preview of a script under a header as four tabs that can also be swiped. The tab
 * bar and the pager share one state: both read `creation.previewIndex` and report to
 * `creation.showPreview`, so a tap and a swipe move them together. They are matched by position
 * alone, so titles and pages must keep the same order.
 */
import { observer } from "mobx-react-lite";
import { NoData } from "../../../../ui/NoData";
import { SwipePager } from "../../../../ui/SwipePager";
import { Tabs } from "../../../../ui/Tabs";
import { isBegun } from "../scriptProgress";
import { Characters } from "./Characters";
import { Episodes } from "./Episodes";
import { Overview } from "./Overview";
import { PreviewHeader } from "./PreviewHeader";
import type { PreviewProps } from "./PreviewProps";
import { Scenes } from "./Scenes";
import styles from "./ScriptPreview.module.css";

export const ScriptPreview = observer((props: PreviewProps) => {
  const { creation, studio } = props;
  const { script } = studio.work;
  // Returns before the counts in the tab titles are read, so a script that isn't begun gets
  // neither header nor tabs.
  if (!isBegun(script)) return <NoData text={"暂无剧本内容\n开始与AI对话创作你的剧本吧！"} />;

  const { characters, episodes } = script;
  return (
    <section className={styles.preview} aria-label="剧本">
      <PreviewHeader editor={studio.editor} />
      <Tabs
        className={styles.tabs}
        titles={["概要", `角色 ${characters.length}`, `分集 ${episodes.length}`, "场景"]}
        index={creation.previewIndex}
        onSelect={(index) => creation.showPreview(index)}
      />
      <SwipePager
        index={creation.previewIndex}
        onIndexChange={(index) => creation.showPreview(index)}
        pages={[
          { key: "overview", build: () => <Overview {...props} /> },
          { key: "characters", build: () => <Characters {...props} /> },
          { key: "episodes", build: () => <Episodes {...props} /> },
          { key: "scenes", build: () => <Scenes {...props} /> },
        ]}
      />
    </section>
  );
});
