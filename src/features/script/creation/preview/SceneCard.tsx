import { observer } from "mobx-react-lite";
import { useState } from "react";
import type { DialogueModel } from "../../../../api/scripts/DialogueModel";
import type { SceneModel } from "../../../../api/scripts/SceneModel";
import { Icon } from "../../../../ui/Icon";
import type { ScriptEditor } from "../ScriptEditor";
import styles from "./SceneCard.module.css";
import { useArrival } from "./useArrival";
import { Words } from "./Words";

/** What stands where nobody has described a scene. */
const PLACEHOLDER = /^(场景\d+)?$/;

interface Props {
  scene: SceneModel;
  editor: ScriptEditor;
}

/** A scene, which opens to its lines. */
export const SceneCard = observer(({ scene, editor }: Props) => {
  const [isOpen, setOpen] = useState(false);
  const place = useArrival(editor, scene.id);
  const { sceneNumber, timeOfDay, description, stageDirection, dialogues } = scene;
  return (
    <article ref={place} className={styles.scene} data-editing={editor.isEditing}>
      <div className={styles.head}>
        <span className={styles.number}>场景{sceneNumber}</span>
        <strong>
          <Words
            editor={editor}
            part={scene}
            field="location"
            hint="场景位置"
            otherwise="未知位置"
          />
        </strong>
        {!editor.isEditing && timeOfDay && <small>{timeOfDay}</small>}
        <button
          type="button"
          data-wide={!editor.isEditing}
          aria-expanded={isOpen}
          aria-label={`场景${sceneNumber}的对话`}
          onClick={() => setOpen(!isOpen)}
        >
          <Icon name="chevronRight" size={16} />
        </button>
      </div>
      <p className={styles.description} data-open={isOpen || editor.isEditing}>
        <Words
          isLong
          editor={editor}
          part={scene}
          field="description"
          hint="场景描述"
          shown={PLACEHOLDER.test(description) ? stageDirection : description}
          otherwise="缺乏内容描述"
        />
      </p>
      {isOpen &&
        dialogues.map((dialogue) => <Line key={dialogue.id} dialogue={dialogue} editor={editor} />)}
      {isOpen && dialogues.length === 0 && <p className={styles.none}>暂无对话内容</p>}
    </article>
  );
});

/** What somebody says, and how. */
const Line = observer(({ dialogue, editor }: { dialogue: DialogueModel; editor: ScriptEditor }) => (
  <div className={styles.line}>
    <p className={styles.speaker}>
      <strong>
        <Words editor={editor} part={dialogue} field="characterName" hint="角色名" />
      </strong>
      <span>
        <Words editor={editor} part={dialogue} field="emotion" hint="情绪" />
      </span>
    </p>
    <Words isLong editor={editor} part={dialogue} field="content" hint="对话内容" />
    <Words
      className={styles.action}
      editor={editor}
      part={dialogue}
      field="action"
      hint="动作描述"
      shown={dialogue.action && `（${dialogue.action}）`}
    />
  </div>
));
