/*
 * Shows the cover beside dates and counts, with the story summary below. The summary is the one
 * text edited here; the facts are read from the script again on each render, so the counts follow
 * additions made on other pages.
 */
import { observer } from "mobx-react-lite";
import { formatDateTime } from "../../../../ui/format/formatDateTime";
import { Cover } from "./Cover";
import styles from "./Overview.module.css";
import type { PreviewProps } from "./PreviewProps";
import page from "./ScriptPreview.module.css";
import { EditableText } from "./EditableText";

/**
 * Cuts the last three characters, the length of ":00", so a time ending in 12:30:45 is shown as
 * 12:30. This relies on the formatter putting the seconds last.
 */
const dateAndTime = (time: Date) => formatDateTime(time).slice(0, -":00".length);

export const Overview = observer(({ studio: { work, editor } }: PreviewProps) => {
  const { script } = work;
  // The labels double as React keys, so each row needs a different one.
  const facts = [
    ["创建时间", dateAndTime(script.createdAt)],
    ["更新时间", dateAndTime(script.updatedAt)],
    ["角色数量", script.characters.length],
    ["分集数量", script.episodes.length],
  ];
  return (
    <div className={page.page}>
      <div className={page.title}>
        <h2>剧本封面 & 创作信息</h2>
      </div>
      <div className={styles.about}>
        <Cover work={work} />
        <dl className={page.card}>
          {facts.map(([label, value]) => (
            <div key={label}>
              <dt>{label}</dt>
              <dd>{value}</dd>
            </div>
          ))}
        </dl>
      </div>
      <div className={page.title}>
        <h2>故事概要</h2>
      </div>
      <div className={`${page.card} ${styles.story}`}>
        <EditableText
          isLong
          editor={editor}
          part={script}
          field="description"
          hint="输入故事概要"
          otherwise="暂无故事概要，请在对话中描述你的剧本创意。"
        />
      </div>
    </div>
  );
});
