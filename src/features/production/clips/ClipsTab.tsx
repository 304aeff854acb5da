import { observer } from "mobx-react-lite";
import type { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import { FILMING } from "../Director";
import { BatchProgress } from "../parts/BatchProgress";
import { EpisodeSelector } from "../parts/EpisodeSelector";
import { MakeButton } from "../parts/MakeButton";
import { NoScenes } from "../parts/NoScenes";
import tab from "../parts/tab.module.css";
import type { TabProps } from "../TabProps";
import { clipOf, hasPicture, inOrder, lacksClip } from "../shotRules";
import { ClipCard } from "./ClipCard";

/** Sets the pictures of an episode in motion. */
export const ClipsTab = observer(({ controller, director }: TabProps) => {
  const episode = controller.episode!;
  const { production } = director;
  const shots = paintedShots(episode);
  const done = shots.filter((shot) => clipOf(shot)).length;
  const isMissing = director.script.episodes.some((each) => paintedShots(each).some(lacksClip));
  return (
    <div className={tab.tab}>
      <EpisodeSelector
        controller={controller}
        progressOf={({ scenes }) =>
          scenes.flatMap((scene) => scene.shots.map((shot) => clipOf(shot) !== undefined))
        }
      />
      <div className={tab.list}>
        <div className={tab.title}>
          <h2>
            {episode.title}{" "}
            <small>
              已生成 {done}/{shots.length}
            </small>
          </h2>
          {isMissing && (
            <MakeButton
              isMain
              icon="film"
              isBusy={production.progressOf(FILMING) !== undefined}
              onClick={() => void director.filmAll(episode)}
            >
              批量生成
            </MakeButton>
          )}
        </div>
        <BatchProgress production={production} batchId={FILMING} />
        {episode.scenes.length === 0 && <NoScenes controller={controller} />}
        {episode.scenes.map((scene) => (
          <article key={scene.id} className={tab.card}>
            <p className={tab.chips}>
              <strong>{scene.location || "未知位置"}</strong>
              <span>场景 {scene.sceneNumber}</span>
              {!scene.shots.some(hasPicture) && <span>暂无分镜</span>}
            </p>
            {inOrder(scene.shots)
              .filter(hasPicture)
              .map((shot) => (
                <ClipCard
                  key={shot.shotNumber}
                  scene={scene}
                  shot={shot}
                  controller={controller}
                  director={director}
                />
              ))}
          </article>
        ))}
      </div>
    </div>
  );
});

const paintedShots = ({ scenes }: EpisodeModel) =>
  scenes.flatMap(({ shots }) => shots.filter(hasPicture));
