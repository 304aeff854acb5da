/*
 * Shows the scenes of the whole script grouped by episode. Each group is handed over as a function
 * with an estimated height, so its cards are not created until that function is called.
 */
import { observer } from "mobx-react-lite";
import { Empty } from "./Empty";
import { SceneCard } from "./SceneCard";
import type { PreviewProps } from "./PreviewProps";
import page from "./ScriptPreview.module.css";
import styles from "./Scenes.module.css";
import { WhenNear } from "./WhenNear";

/**
 * Estimated height of one scene card: an episode with 3 scenes asks for 336. The episode heading
 * is not counted.
 */
const SCENE_HEIGHT = 112;

export const Scenes = observer(({ studio: { work, editor } }: PreviewProps) => {
  // Episodes without scenes are dropped, so no heading stands alone and the placeholder also
  // covers a script whose episodes are all empty.
  const episodes = work.script.episodes.filter(({ scenes }) => scenes.length > 0);
  return (
    <div className={page.page}>
      <div className={page.title}>
        <h2>场景预览</h2>
      </div>
      {episodes.length === 0 && (
        <Empty icon="film" text="暂无场景内容" hint="细化分集后，会自动生成详细的场景信息" />
      )}
      {episodes.map(({ id, episodeNumber, title, scenes }) => (
        <WhenNear
          key={id}
          height={scenes.length * SCENE_HEIGHT}
          build={() => (
            <>
              <h3 className={styles.episode}>
                第{episodeNumber}集 {title}
              </h3>
              {scenes.map((scene) => (
                <SceneCard key={scene.id} scene={scene} editor={editor} />
              ))}
            </>
          )}
        />
      ))}
    </div>
  );
});
