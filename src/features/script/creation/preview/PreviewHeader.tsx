/*
 * Shows the script's title and genre with the buttons that switch editing on and off. Beginning
 * and confirming go straight to the editor, while cancelling goes through a separate function that
 * receives the editor. The script is read from the editor's own work, so the header needs no other
 * source.
 */
import { observer } from "mobx-react-lite";
import { Icon } from "../../../../ui/Icon";
import { Tag } from "../../../../ui/Tag";
import { cancelEditing } from "../LeaveDialog";
import type { ScriptEditor } from "../ScriptEditor";
import styles from "./PreviewHeader.module.css";
import { EditableText } from "./EditableText";

/**
 * Split on single spaces, so a genre in this list cannot contain one.
 */
const GENRES =
  "悬疑 爱情 科幻 动作 喜剧 剧情 恐怖 犯罪 历史 战争 奇幻 青春 家庭 传记 音乐 体育 其他".split(" ");

export const PreviewHeader = observer(({ editor }: { editor: ScriptEditor }) => {
  const { script } = editor.work;
  // A genre outside the list, including an empty one, gets an extra option at the top. Without it
  // the select would have no option matching its value. The extra option disappears once a listed
  // genre is chosen.
  const { genre } = script;
  return (
    <header className={styles.header}>
      <h2>
        <EditableText
          editor={editor}
          part={script}
          field="title"
          hint="输入剧本标题"
          otherwise="未命名剧本"
        />
      </h2>
      {editor.isEditing ? (
        <select
          aria-label="选择剧本类型"
          value={genre}
          onChange={({ target }) => editor.change(script, "genre", target.value)}
        >
          {!GENRES.includes(genre) && <option value={genre}>{genre || "选择剧本类型"}</option>}
          {GENRES.map((name) => (
            <option key={name}>{name}</option>
          ))}
        </select>
      ) : (
        genre && <Tag>{genre}</Tag>
      )}
      <div className={styles.acts}>
        {editor.isEditing ? (
          <>
            <button type="button" aria-label="取消编辑" onClick={() => void cancelEditing(editor)}>
              <Icon name="close" size={20} />
            </button>
            <button
              type="button"
              className={styles.confirm}
              aria-label="确认保存"
              onClick={() => void editor.confirm()}
            >
              <Icon name="check" size={20} />
            </button>
          </>
        ) : (
          <button type="button" aria-label="编辑剧本" onClick={() => editor.begin()}>
            <Icon name="write" size={20} />
          </button>
        )}
      </div>
    </header>
  );
});
