/*
 * Lists the scenes of the present episode and offers to plan the shots of the whole episode at
 * once. The planning goes through the director, and its progress is read under the batch
 * `PLANNING`.
 */
import { observer } from "mobx-react-lite";
import { PLANNING } from "../Director";
import { BatchProgress } from "../parts/BatchProgress";
import { EpisodeSelector } from "../parts/EpisodeSelector";
import { MakeButton } from "../parts/MakeButton";
import { NoScenes } from "../parts/NoScenes";
import tab from "../parts/tab.module.css";
import type { TabProps } from "../TabProps";
import { SceneShots } from "./SceneShots";

export const ShotsTab = observer(({ controller, director }: TabProps) => {
  // The tab must be rendered only when the controller has an episode, since the next line would
  // throw without one.
  const episode = controller.episode!;
  const { title, scenes } = episode;
  const { production } = director;
  // One scene without shots is enough to make this false: with shots in 2 of 3 scenes, the button
  // still offers the first planning. For an episode without scenes it is true, but then the button
  // isn't shown.
  const isPlanned = scenes.every(({ shots }) => shots.length > 0);
  // Undefined if no scene has shots, and then no card counts as the first.
  const firstPlanned = scenes.find(({ shots }) => shots.length > 0);
  return (
    <div className={tab.tab}>
      <EpisodeSelector
        controller={controller}
        progressOf={(each) => each.scenes.map(({ shots }) => shots.length > 0)}
      />
      <div className={tab.list}>
        <div className={tab.title}>
          <h2>
            {title} <small>({scenes.length}个场景)</small>
          </h2>
          {scenes.length > 0 && (
            <MakeButton
              icon={isPlanned ? "refresh" : "film"}
              isMain={!isPlanned}
              isBusy={production.progressOf(PLANNING) !== undefined}
              disabled={isPlanned && scenes.some((scene) => director.isShooting(scene))}
              onClick={() => void director.planEpisode(episode)}
            >
              {isPlanned ? "重新生成分镜" : "生成分镜"}
            </MakeButton>
          )}
        </div>
        <BatchProgress production={production} batchId={PLANNING} />
        {scenes.length === 0 && <NoScenes controller={controller} />}
        {scenes.map((scene) => (
          <SceneShots
            key={scene.id}
            scene={scene}
            director={director}
            isFirst={scene === firstPlanned}
          />
        ))}
      </div>
    </div>
  );
});
