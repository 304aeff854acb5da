import { observer } from "mobx-react-lite";
import { storedMedia } from "../../../media/storedMedia";
import { Icon } from "../../../ui/Icon";
import { FILMING } from "../Director";
import { placeOf } from "../orders/Wish";
import { BatchProgress } from "../parts/BatchProgress";
import { ClipSigns } from "../parts/ClipSigns";
import { ClipView } from "../parts/ClipView";
import { EpisodeSelector } from "../parts/EpisodeSelector";
import { MakeButton } from "../parts/MakeButton";
import { saveVideo } from "../parts/saveVideo";
import tab from "../parts/tab.module.css";
import type { TabProps } from "../TabProps";
import { clipsOf, coverOf, hasOldFilm, pictureOf } from "../shotRules";
import styles from "./FilmTab.module.css";

const FEWEST_CLIPS = 2;
/** Sharp on a screen with three pixels in one. */
const THUMBNAIL_WIDTH = 192;

/** Joins the clips of an episode to its film. */
export const FilmTab = observer((props: TabProps) => {
  const { controller, director } = props;
  const episode = controller.episode!;
  const clips = clipsOf(episode);
  const place = placeOf({ kind: "film", episodeId: episode.id });
  const failure = director.production.failureAt(place);
  const isEnough = clips.length >= FEWEST_CLIPS;
  return (
    <div className={tab.tab}>
      <EpisodeSelector
        controller={controller}
        progressOf={(each) => [clipsOf(each).length > 0, Boolean(each.finalVideoUrl)]}
      />
      <div className={tab.list}>
        {episode.finalVideoUrl && <Film {...props} url={episode.finalVideoUrl} place={place} />}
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
              <img
                src={storedMedia.thumbnailUrl(pictureOf(shot) ?? "", THUMBNAIL_WIDTH)}
                alt=""
                loading="lazy"
              />
              <span>
                <strong>
                  场景{scene.sceneNumber}-镜头{shot.shotNumber}
                </strong>
                <ClipSigns shot={shot} ratio={controller.ratio} />
                <small>{shot.description || "暂无描述"}</small>
              </span>
            </li>
          ))}
        </ol>
      </div>
    </div>
  );
});

const Film = observer((props: TabProps & { url: string; place: string }) => {
  const { controller, url, place } = props;
  const episode = controller.episode!;
  return (
    <section className={tab.card}>
      <div className={styles.film}>
        <ClipView
          controller={controller}
          place={place}
          url={url}
          posterUrl={coverOf(episode)}
          label={episode.title}
        />
      </div>
      {hasOldFilm(episode) && (
        <p className={styles.old}>镜头视频在拼接后有改动，重新拼接后成片才会更新</p>
      )}
      <div className={tab.acts}>
        <button
          type="button"
          className={tab.act}
          onClick={() => void saveVideo(url, `episode_${episode.episodeNumber}_concat.mp4`)}
        >
          <Icon name="download" size={16} />
          下载视频
        </button>
        <button type="button" className={tab.main} onClick={() => void controller.publish()}>
          <Icon name="share" size={16} />
          发布
        </button>
      </div>
    </section>
  );
});
