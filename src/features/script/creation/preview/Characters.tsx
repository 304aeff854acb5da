/*
 * Lists the script's characters as cards that follow the shared editor: reading mode shows plain
 * text and tags, editing mode shows inputs in the same places. The components keep no copy of the
 * character. Inputs send changes through the editor, and the observers redraw from the model. The
 * one exception is the tags input, which holds its raw text beside the parsed list it sends on.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import type { CharacterModel } from "../../../../api/scripts/CharacterModel";
import { TextArea } from "../../../../ui/form/TextArea";
import { Icon } from "../../../../ui/Icon";
import { Tag } from "../../../../ui/Tag";
import type { ScriptEditor } from "../ScriptEditor";
import styles from "./Characters.module.css";
import { Empty } from "./Empty";
import type { PreviewProps } from "./PreviewProps";
import page from "./ScriptPreview.module.css";
import { useScrollWhenAdded } from "./useScrollWhenAdded";
import { EditableText } from "./EditableText";
import words from "./EditableText.module.css";

/**
 * The anchors make a pattern match the whole role and the i flag ignores case, so "Main" gets the
 * primary colour while "main character" matches nothing here.
 */
const ROLE_COLORS: readonly [string, RegExp][] = [
  ["var(--primary)", /^(主角|protagonist|main)$/i],
  ["var(--secondary)", /^(配角|supporting)$/i],
  ["var(--text-error)", /^(反派|antagonist|villain)$/i],
];

/**
 * Takes the first matching row and falls back to the quiet colour, which also covers an empty
 * role. The card's initial and its role tag both call this, so they share one colour.
 */
const colorOf = (role: string) =>
  ROLE_COLORS.find(([, names]) => names.test(role))?.[0] ?? "var(--text-quiet)";

export const Characters = observer(({ studio: { work, editor } }: PreviewProps) => {
  const { characters } = work.script;
  return (
    <div className={page.page}>
      <div className={page.title}>
        <h2>角色列表 ({characters.length})</h2>
        {editor.isEditing && (
          <button type="button" className={page.act} onClick={() => editor.addCharacter()}>
            <Icon name="add" size={16} />
            添加角色
          </button>
        )}
      </div>
      {characters.length === 0 && (
        <Empty icon="person" text="暂无角色信息" hint="在对话中描述角色，AI会自动生成角色信息" />
      )}
      {characters.map((character) => (
        <CharacterCard key={character.id} character={character} editor={editor} />
      ))}
    </div>
  );
});

interface Props {
  character: CharacterModel;
  editor: ScriptEditor;
}

const CharacterCard = observer(({ character, editor }: Props) => {
  // The ref has to sit on the card's outer element, because that is what the hook can bring into
  // view for this character's id.
  const place = useScrollWhenAdded(editor, character.id);
  const { name, role, tags } = character;
  return (
    <article
      ref={place}
      className={`${page.card} ${styles.character}`}
      data-editing={editor.isEditing}
    >
      <span className={styles.sign} aria-hidden style={{ color: colorOf(role) }}>
        {name.at(0) ?? "?"}
      </span>
      <div className={styles.text}>
        <div className={styles.head}>
          <strong>
            <EditableText editor={editor} part={character} field="name" hint="角色姓名" />
          </strong>
          {editor.isEditing ? (
            <span className={styles.role}>
              <EditableText editor={editor} part={character} field="role" hint="角色" />
            </span>
          ) : (
            role && <Tag color={colorOf(role)}>{role}</Tag>
          )}
        </div>
        <EditableText isLong editor={editor} part={character} field="description" hint="角色描述" />
        {editor.isEditing ? (
          <TagsInput character={character} editor={editor} />
        ) : (
          tags.length > 0 && (
            <p className={styles.tags}>
              {tags.map((tag) => (
                <span key={tag}>{tag}</span>
              ))}
            </p>
          )
        )}
      </div>
    </article>
  );
});

/** Keeps the text as it was typed, since a comma at the end would disappear from the list of tags. */
function TagsInput({ character, editor }: Props) {
  // The initial text is computed once, on mount. Leaving editing mode unmounts this input, so the
  // next editing session starts again from the stored tags, joined with the full-width comma.
  const [text, setText] = useState(() => character.tags.join("，"));

  function change(next: string) {
    setText(next);
    // Both the ASCII and the full-width comma separate tags. Typing "勇敢, 聪明，勇敢，" gives four
    // pieces, the last of them empty, and trimming removes the space before the second.
    const tags = next.split(/[,，]/).map((tag) => tag.trim());
    // Empty pieces go first, then the Set drops repeats while keeping first-seen order, so the
    // example above is stored as 勇敢 and 聪明. Uniqueness matters because the reading view uses each
    // tag as its React key.
    editor.change(character, "tags", [...new Set(tags.filter(Boolean))]);
  }

  return (
    <TextArea
      className={words.words}
      aria-label="标签"
      placeholder="标签 (用逗号分隔)"
      value={text}
      onText={change}
    />
  );
}
