/*
 * Shows the number of episodes and the start of the first one.
 */
import styles from "./FirstEpisodePreview.module.css";
import type { FirstEpisode } from "./readPreview";

/**
 * The two come from different sources, so count can be above zero while episode is undefined. Then
 * a short note replaces the episode.
 */
interface Props {
  count: number;
  episode: FirstEpisode | undefined;
}

export const FirstEpisodePreview = ({ count, episode }: Props) => (
  <section>
    <h2>内容预览</h2>
    <div className={styles.preview}>
      <strong>共 {count} 集</strong>
      <h3>第一集内容：</h3>
      {episode ? (
        <article>
          <h4>{episode.title}</h4>
          <small>{episode.sceneCount} 个场景</small>
          {episode.preview && <p>{episode.preview}</p>}
        </article>
      ) : (
        <small>暂无分集信息</small>
      )}
    </div>
  </section>
);
