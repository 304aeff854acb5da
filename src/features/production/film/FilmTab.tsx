/*
 * Joins the clips of the current episode into one film and shows the result above the list of
 * clips. The director starts the joining, and the production tells under the film's place whether
 * it is running or has failed. Publishing goes through the controller and is offered once a final
 * video exists.
 */
import { observer } from "mobx-react-lite";
import { PlainImage } from "../../../media/PlainImage";
import { square } from "../../../media/ShownSize";
import { Icon } from "../../../ui/Icon";
import { FILMING } from "../Director";
import { placeOf } from "../jobs/Wish";
import { BatchProgress } from "../parts/BatchProgress";
import { ClipWarnings } from "../parts/ClipWarnings";
import { EpisodeSelector } from "../parts/EpisodeSelector";
import { Film } from "../parts/Film";
import { MakeButton } from "../parts/MakeButton";
import tab from "../parts/tab.module.css";
import type { TabProps } from "../TabProps";
import { clipsOf, pictureOf } from "../shotRules";
import styles from "./FilmTab.module.css";

/**
 * With 0 or 1 clips the button is disabled and says that there are too few, even if an earlier
 * film exists.
 */
const FEWEST_CLIPS = 2;

/**
 * The selector gets two steps for an episode: whether it has any clip, and whether it has a final
 * video. Clips without a film give [true, false].
 */
export const FilmTab = observer(({ controller, director }: TabProps) => {
  const episode = controller.episode!;
  // The clips come from several scenes, where shot numbers repeat. The list keys therefore join
  // the scene's id with the shot number.
  const clips = clipsOf(episode);
  // The same place identifies the job in the production, the failure text and the film player, so
  // all three must use this value.
  const place = placeOf({ kind: "film", episodeId: episode.id });
  // Stays undefined unless the joining of this very episode has failed. Failures of single clips
  // have places of their own and don't appear here.
  const failure = director.production.failureAt(place);
  const isEnough = clips.length >= FEWEST_CLIPS;
  return (
    <div className={tab.tab}>
      <EpisodeSelector
        controller={controller}
        progressOf={(each) => [clipsOf(each).length > 0, Boolean(each.finalVideoUrl)]}
      />
      <div className={tab.list}>
        {episode.finalVideoUrl && (
          <>
            <div className={tab.title}>
              <h2>拼接结果</h2>
            </div>
            <Film
              controller={controller}
              place={place}
              url={episode.finalVideoUrl}
              fileName={`episode_${episode.episodeNumber}_concat.mp4`}
            >
              <button type="button" className={tab.main} onClick={() => void controller.publish()}>
                <Icon name="share" size={16} />
                发布
              </button>
            </Film>
          </>
        )}
        <div className={tab.title}>
          <h2>分镜列表 ({clips.length} 个镜头)</h2>
          <MakeButton
            icon={episode.finalVideoUrl ? "refresh" : "film"}
            isMain={!episode.finalVideoUrl}
            isBusy={director.production.isMaking(place)}
            busyLabel="拼接中..."
            disabled={!isEnough}
            onClick={() => void director.join(episode)}
          >
            {!isEnough ? "视频不足" : episode.finalVideoUrl ? "重新拼接" : "拼接成单集"}
          </MakeButton>
        </div>
        <BatchProgress production={director.production} batchId={FILMING} />
        <p className={tab.summary}>
          {clips.length} 可用镜头 · {episode.scenes.length} 场景数
        </p>
        {failure && <p className={tab.failure}>{failure}</p>}
        {clips.length === 0 && (
          <div className={tab.empty}>
            <Icon name="film" size={32} />
            该分集暂无可用视频
            <small>请先在"生成视频"标签页中生成分镜视频</small>
          </div>
        )}
        <ol className={styles.clips}>
          {clips.map(({ scene, shot }) => (
            <li key={`${scene.id} ${shot.shotNumber}`}>
              <PlainImage
                url={pictureOf(shot) ?? ""}
                shown={square(64)}
                fallback={<img alt="" />}
                loading="lazy"
              />
              <span>
                <strong>
                  场景{scene.sceneNumber}-镜头{shot.shotNumber}
                </strong>
                <ClipWarnings shot={shot} ratio={controller.ratio} />
                <small>{shot.description || "暂无描述"}</small>
              </span>
            </li>
          ))}
        </ol>
      </div>
    </div>
  );
});
