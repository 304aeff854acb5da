/*
 * Shows one scene as a card with its location and description, unfolding into its dialogue lines.
 * Texts are read from and written to the scene and dialogue models through the editor, and the
 * card itself remembers just whether it is open. Editing does not unfold the dialogue by itself.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import type { DialogueModel } from "../../../../api/scripts/DialogueModel";
import type { SceneModel } from "../../../../api/scripts/SceneModel";
import { describeScene } from "../../../../scripts/describeScene";
import { Icon } from "../../../../ui/Icon";
import type { ScriptEditor } from "../ScriptEditor";
import styles from "./SceneCard.module.css";
import { useScrollWhenAdded } from "./useScrollWhenAdded";
import { EditableText } from "./EditableText";

interface Props {
  scene: SceneModel;
  editor: ScriptEditor;
}

export const SceneCard = observer(({ scene, editor }: Props) => {
  // Starts closed. Editing marks the description as open regardless of this state, so long text
  // can be edited without unfolding the card.
  const [isOpen, setOpen] = useState(false);
  const place = useScrollWhenAdded(editor, scene.id);
  // The time of day is shown in reading mode alone; it has no input here. The description passes a
  // composed text as the shown value, which replaces the field when reading, while the input edits
  // the raw description.
  const { sceneNumber, timeOfDay, dialogues } = scene;
  return (
    <article ref={place} className={styles.scene} data-editing={editor.isEditing}>
      <div className={styles.head}>
        <span className={styles.number}>场景{sceneNumber}</span>
        <strong>
          <EditableText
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
        <EditableText
          isLong
          editor={editor}
          part={scene}
          field="description"
          hint="场景描述"
          shown={describeScene(scene)}
          otherwise="缺乏内容描述"
        />
      </p>
      {isOpen &&
        dialogues.map((dialogue) => <Line key={dialogue.id} dialogue={dialogue} editor={editor} />)}
      {isOpen && dialogues.length === 0 && <p className={styles.none}>暂无对话内容</p>}
    </article>
  );
});

/**
 * Renders one dialogue line with its speaker, emotion, content and action. The brackets around the
 * action exist in reading mode only: 叹气 appears as （叹气）, but the input holds 叹气, so brackets never
 * enter the stored text. An empty action stays empty, and no bare pair of brackets is drawn.
 */
const Line = observer(({ dialogue, editor }: { dialogue: DialogueModel; editor: ScriptEditor }) => (
  <div className={styles.line}>
    <p className={styles.speaker}>
      <strong>
        <EditableText editor={editor} part={dialogue} field="characterName" hint="角色名" />
      </strong>
      <span>
        <EditableText editor={editor} part={dialogue} field="emotion" hint="情绪" />
      </span>
    </p>
    <EditableText isLong editor={editor} part={dialogue} field="content" hint="对话内容" />
    <EditableText
      className={styles.action}
      editor={editor}
      part={dialogue}
      field="action"
      hint="动作描述"
      shown={dialogue.action && `（${dialogue.action}）`}
    />
  </div>
));
