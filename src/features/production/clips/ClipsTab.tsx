/*
 * Shows the clips of the controller's current episode. If a final video exists, the film comes
 * first and the scenes wait behind a button, otherwise the scenes show at once. The scene list
 * also starts the batch, which goes through the director and reports back through the production's
 * progress.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { Icon } from "../../../ui/Icon";
import { FILMING } from "../Director";
import { BatchProgress } from "../parts/BatchProgress";
import { EpisodeSelector } from "../parts/EpisodeSelector";
import { Film } from "../parts/Film";
import { MakeButton } from "../parts/MakeButton";
import { NoScenes } from "../parts/NoScenes";
import tab from "../parts/tab.module.css";
import type { TabProps } from "../TabProps";
import { hasClip, hasPicture } from "../shotRules";
import { SceneClips } from "./SceneClips";

/**
 * An episode must be selected before this renders. For the progress, a scene without shots counts
 * as one open step: a scene with two finished clips and an unplanned scene give [true, true,
 * false].
 */
export const ClipsTab = observer((props: TabProps) => {
  const { controller } = props;
  const { id, finalVideoUrl } = controller.episode!;
  return (
    <div className={tab.tab}>
      <EpisodeSelector
        controller={controller}
        progressOf={({ scenes }) =>
          scenes.flatMap(({ shots }) => (shots.length > 0 ? shots.map(hasClip) : [false]))
        }
      />
      <div className={tab.list}>
        {finalVideoUrl ? (
          <Finished key={id} url={finalVideoUrl} {...props} />
        ) : (
          <Clips {...props} />
        )}
      </div>
    </div>
  );
});

/**
 * The caller sets the episode's id as key, so switching episodes mounts this anew and the scenes
 * start folded again.
 */
const Finished = observer(({ url, ...props }: TabProps & { url: string }) => {
  const [hasClips, setHasClips] = useState(false);
  return (
    <>
      <div className={tab.title}>
        <h2>{props.controller.episode!.title} - 最终视频</h2>
        <span className={tab.done}>已完成</span>
      </div>
      <Film controller={props.controller} place="finished" url={url}>
        <button
          type="button"
          className={tab.act}
          aria-expanded={hasClips}
          onClick={() => setHasClips(!hasClips)}
        >
          <Icon name="film" size={16} />
          {hasClips ? "收起分镜" : "查看分镜"}
        </button>
      </Film>
      {hasClips && <Clips {...props} />}
    </>
  );
});

const Clips = observer(({ controller, director }: TabProps) => {
  const episode = controller.episode!;
  const { title, scenes } = episode;
  const { production } = director;
  // Clips are made from pictures, so shots without one are left out of both numbers. With 5 shots,
  // 3 pictures and 1 clip among those, the heading says 3 usable and 1 made.
  const shots = scenes.flatMap((scene) => scene.shots.filter(hasPicture));
  if (scenes.length === 0) return <NoScenes controller={controller} />;
  return (
    <>
      <div className={tab.title}>
        <h2>
          视频生成{" "}
          <small>
            {shots.length} 可用分镜 · {shots.filter(hasClip).length} 已生成
          </small>
        </h2>
        <MakeButton
          isMain={shots.length > 0}
          icon="film"
          isBusy={production.progressOf(FILMING) !== undefined}
          disabled={shots.length === 0}
          onClick={() => void director.filmAll(episode)}
        >
          {shots.length > 0 ? "批量生成" : "无可用分镜"}
        </MakeButton>
      </div>
      <BatchProgress production={production} batchId={FILMING} />
      <p className={tab.summary}>
        {title} - {scenes.length} 个场景, {shots.length} 个分镜
      </p>
      {scenes.map((scene) => (
        <SceneClips key={scene.id} scene={scene} controller={controller} director={director} />
      ))}
    </>
  );
});
