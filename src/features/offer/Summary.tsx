/*
 * Previews the content that goes on the market: the numbers of episodes, scenes and characters,
 * then the first few episodes. It is drawn from the script alone and keeps no state.
 */
import type { ScriptModel } from "../../api/scripts/ScriptModel";
import { FormSection } from "../../ui/form/FormSection";
import { Icon, type IconName } from "../../ui/Icon";
import styles from "./Summary.module.css";

/**
 * Further episodes are only counted: of 5, three are listed and the last line says 2 more.
 */
const SHOWN_EPISODES = 3;

export function Summary({ script: { episodes, characters } }: { script: ScriptModel }) {
  // Scenes belong to episodes, so they are added up: 2, 0 and 3 scenes give 5, and no episodes
  // give 0.
  const sceneCount = episodes.reduce((total, { scenes }) => total + scenes.length, 0);
  return (
    <FormSection title="剧本内容预览">
      <div className={styles.card}>
        <dl className={styles.figures}>
          <Figure icon="film" name="集数" value={episodes.length} />
          <Figure icon="place" name="场景" value={sceneCount} />
          <Figure icon="person" name="角色" value={characters.length} />
        </dl>
        {episodes.length > 0 ? <Episodes episodes={episodes} /> : <p>暂无集数数据</p>}
      </div>
    </FormSection>
  );
}

/**
 * HTML allows a div inside dl to group a name with its value.
 */
const Figure = ({ icon, name, value }: { icon: IconName; name: string; value: number }) => (
  <div>
    <dt>
      <Icon name={icon} size={16} />
      {name}
    </dt>
    <dd>{value}</dd>
  </div>
);

function Episodes({ episodes }: Pick<ScriptModel, "episodes">) {
  // Zero or negative for up to three episodes, which leaves out the last line.
  const restCount = episodes.length - SHOWN_EPISODES;
  return (
    <div className={styles.episodes}>
      <h3>集数详情</h3>
      {episodes.slice(0, SHOWN_EPISODES).map(({ id, episodeNumber, title, scenes }) => (
        <p key={id}>
          第{episodeNumber}集：{title}
          <small>{scenes.length} 个场景</small>
        </p>
      ))}
      {restCount > 0 && <small>还有 {restCount} 集...</small>}
    </div>
  );
}
