/*
 * Lists the episodes as cards that unfold into their scenes, and starts scene generation for one
 * episode or for all that lack scenes. Edits and additions go through the studio's editor, while
 * generation goes through the creation controller and its progress is read from the assistant. The
 * page passes its props down whole, so cards and scene lists work on the same studio.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import type { EpisodeModel } from "../../../../api/scripts/EpisodeModel";
import { confirm } from "../../../../ui/confirm";
import { CustomSnackBar } from "../../../../ui/CustomSnackBar";
import { Icon } from "../../../../ui/Icon";
import { Spinner } from "../../../../ui/Spinner";
import { hasScenes } from "../scriptProgress";
import { Empty } from "./Empty";
import styles from "./Episodes.module.css";
import { SceneCard } from "./SceneCard";
import type { PreviewProps } from "./PreviewProps";
import page from "./ScriptPreview.module.css";
import { useScrollWhenAdded } from "./useScrollWhenAdded";
import { EditableText } from "./EditableText";

export const Episodes = observer((props: PreviewProps) => {
  const { creation, studio } = props;
  const { work, editor, assistant } = studio;
  const { episodes } = work.script;

  // Collects the episodes without scenes, asks for confirmation, then hands them over. Nothing is
  // generated if the list is empty or the question is declined.
  async function generateAll() {
    // The list is fixed before the question appears, so the controller receives the same episodes
    // that the dialog names.
    const pending = episodes.filter((episode) => !hasScenes(episode));
    if (pending.length === 0) return CustomSnackBar.showCenterToast("所有剧集都已有场景，无需生成");
    if (!(await confirmBatch(pending))) return;
    // The promise is not awaited, so this handler ends as soon as generation starts; the disabled
    // state of the button comes from the assistant.
    void creation.generateAllScenes(pending);
  }

  return (
    <div className={page.page}>
      <div className={page.title}>
        <h2>分集列表 ({episodes.length})</h2>
        {editor.isEditing && (
          <button type="button" className={page.act} onClick={() => editor.addEpisode()}>
            <Icon name="add" size={16} />
            添加分集
          </button>
        )}
        {!editor.isEditing && episodes.length > 0 && (
          <button
            type="button"
            className={page.act}
            disabled={assistant.isWriting}
            onClick={() => void generateAll()}
          >
            <Icon name="bolt" size={16} />
            生成多集
          </button>
        )}
      </div>
      {episodes.length === 0 && (
        <Empty icon="film" text="暂无分集内容" hint="创建总剧本后，可以进一步细化各集内容" />
      )}
      {episodes.map((episode) => (
        <EpisodeCard key={episode.id} episode={episode} {...props} />
      ))}
    </div>
  );
});

/**
 * The card takes its episode out of the props and forwards the rest unchanged to the scene list.
 */
const EpisodeCard = observer(({ episode, ...props }: PreviewProps & { episode: EpisodeModel }) => {
  const { editor } = props.studio;
  // Each card keeps its own open state and starts closed. The scene list is mounted while open, so
  // closing it also discards the open state of the scene cards inside.
  const [isOpen, setOpen] = useState(false);
  const place = useScrollWhenAdded(editor, episode.id);
  const { episodeNumber, scenes } = episode;

  return (
    <article ref={place} className={`${page.card} ${styles.episode}`}>
      <div className={styles.head}>
        <span className={styles.number}>第{episodeNumber}集</span>
        <strong>
          <EditableText
            editor={editor}
            part={episode}
            field="title"
            hint="分集标题"
            otherwise="未命名分集"
          />
        </strong>
        <button
          type="button"
          className={styles.toggle}
          data-wide={!editor.isEditing}
          aria-expanded={isOpen}
          aria-label={`第${episodeNumber}集的场景`}
          onClick={() => setOpen(!isOpen)}
        >
          <span>{scenes.length}场景</span>
          <Icon name="chevronRight" size={16} />
        </button>
      </div>
      <p className={styles.summary}>
        <EditableText isLong editor={editor} part={episode} field="description" hint="剧集摘要" />
      </p>
      {isOpen && <SceneList episode={episode} {...props} />}
    </article>
  );
});

/**
 * Shows the scenes, or a button that generates them. The heading appears when there are scenes or
 * while editing, because it also carries the button for adding a scene by hand.
 */
const SceneList = observer(({ episode, ...props }: PreviewProps & { episode: EpisodeModel }) => {
  const { editor, assistant } = props.studio;
  // Asks about this episode by id, so the spinner appears on the episode being written and not on
  // others, unlike the page's batch button, which is disabled during any writing.
  const isWriting = assistant.isWritingEpisode(episode.id);

  return (
    <div className={styles.scenes}>
      {(hasScenes(episode) || editor.isEditing) && (
        <div className={page.title}>
          <span>场景详情</span>
          {editor.isEditing && (
            <button type="button" className={page.act} onClick={() => editor.addScene(episode)}>
              <Icon name="add" size={16} />
              添加场景
            </button>
          )}
        </div>
      )}
      {episode.scenes.map((scene) => (
        <SceneCard key={scene.id} scene={scene} editor={editor} />
      ))}
      {!hasScenes(episode) && (
        <Empty icon="film" text="暂无场景">
          <button
            type="button"
            className={page.act}
            disabled={isWriting}
            onClick={() => void props.creation.generateScenes(episode)}
          >
            {isWriting ? <Spinner size={16} label="正在生成" /> : <Icon name="bolt" size={16} />}
            {isWriting ? "正在生成" : "开始生成场景"}
          </button>
        </Empty>
      )}
    </div>
  );
});

/**
 * Builds the question with one bullet line per episode, so two pending episodes give a count of 2
 * followed by two bullets. The caller continues on a truthy answer.
 */
const confirmBatch = (episodes: readonly EpisodeModel[]) =>
  confirm({
    title: "批量生成场景",
    text: [
      `发现 ${episodes.length} 个没有场景的剧集：`,
      ...episodes.map(({ episodeNumber, title }) => `• 第${episodeNumber}集：${title}`),
      "",
      "AI将为这些剧集逐个生成详细场景，请在“对话”中查看生成进度。",
    ].join("\n"),
    confirmLabel: "开始批量生成",
  });
