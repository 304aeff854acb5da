import { observer } from "mobx-react-lite";
import { usePage } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { Dialog } from "../../../ui/Dialog";
import { Icon } from "../../../ui/Icon";
import { showLoading } from "../../../ui/showLoading";
import styles from "./LeaveDialog.module.css";
import type { ScriptEditor } from "./ScriptEditor";

type Answer = "stay" | "leave" | "discard" | "save";

export async function mayLeave(editor: ScriptEditor): Promise<boolean> {
  return !editor.isEditing || ask(editor, () => editor.discard());
}

export async function cancelEditing(editor: ScriptEditor): Promise<void> {
  if (editor.hasTyped) await ask(editor, () => editor.cancel());
  else editor.cancel();
}

async function ask(editor: ScriptEditor, giveUp: () => void): Promise<boolean> {
  const answer = await pages.openOverlay<Answer>(<LeaveDialog editor={editor} />);
  if (answer === "leave") editor.finish();
  if (answer === "discard") giveUp();
  if (answer !== "save") return !editor.isEditing;

  const uncover = showLoading("正在保存...");
  const isSafe = await editor.confirm();
  uncover();
  return isSafe;
}

const LeaveDialog = observer(({ editor }: { editor: ScriptEditor }) => {
  const page = usePage();
  const { isUnsaved } = editor;
  const answer = (value: Answer) => () => pages.remove(page, value);

  return (
    <Dialog label="保存更改">
      <div className={styles.question}>
        <Icon name="write" size={28} />
        <h1>保存更改</h1>
        <p>
          {isUnsaved
            ? "您正在编辑剧本，有未保存的更改，是否要保存后退出？"
            : "您正在剧本编辑模式中，确定要退出编辑吗？"}
        </p>
        <small>
          {isUnsaved
            ? "提示：保存操作将同步您在剧本编辑中的所有更改到云端"
            : "提示：退出编辑模式将保留您当前的编辑状态"}
        </small>
        {isUnsaved && (
          <button type="button" className={styles.main} onClick={answer("save")}>
            保存并退出
          </button>
        )}
        <div className={styles.others}>
          <button
            type="button"
            className={styles.loss}
            onClick={answer(isUnsaved ? "discard" : "leave")}
          >
            {isUnsaved ? "不保存" : "退出编辑"}
          </button>
          <button type="button" onClick={answer("stay")}>
            继续编辑
          </button>
        </div>
      </div>
    </Dialog>
  );
});
