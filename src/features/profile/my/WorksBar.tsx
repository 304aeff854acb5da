/*
 * Offers the stages of one's own works and the button that starts or ends selecting them.
 */
import { observer } from "mobx-react-lite";
import { Icon } from "../../../ui/Icon";
import { type MyController, type Stage, STAGES } from "./MyController";
import styles from "./WorksBar.module.css";

/**
 * Typed by `Stage`, so a stage added to `STAGES` needs a label here before it compiles.
 */
const LABELS: Record<Stage, string> = {
  published: "已发布",
  waiting: "待审核",
  refused: "审核失败",
  drafts: "草稿箱",
};

/**
 * Choosing another stage also ends a running selection, through the controller's `turnAway`, and
 * the button then returns to its first label by itself.
 */
export const WorksBar = observer(({ my }: { my: MyController }) => {
  const { selection } = my;
  return (
    <div className={styles.bar}>
      <nav aria-label="作品状态">
        {STAGES.map((stage) => (
          <button
            key={stage}
            type="button"
            aria-current={stage === my.stage || undefined}
            onClick={() => my.selectStage(stage)}
          >
            {LABELS[stage]}
          </button>
        ))}
      </nav>
      <button
        type="button"
        className={styles.manage}
        onClick={() => (selection.isOn ? selection.end() : selection.start())}
      >
        <Icon name={selection.isOn ? "close" : "write"} size={16} />
        {selection.isOn ? "取消" : "管理"}
      </button>
    </div>
  );
});
