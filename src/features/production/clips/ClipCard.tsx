/*
 * Shows one shot in the clips tab, either with its finished clip or with its picture and an
 * invitation to film it. Both the large button and the one below call director.film, which asks
 * before it replaces anything. Progress and failure come from the production, looked up by the
 * place of the clip. While a clip is made again, the former one stays visible as long as the shot
 * still has it.
 */
import { observer } from "mobx-react-lite";
import type { SceneModel } from "../../../api/scripts/SceneModel";
import type { ShotModel } from "../../../api/scripts/ShotModel";
import { Icon } from "../../../ui/Icon";
import { Spinner } from "../../../ui/Spinner";
import { shotPlace } from "../jobs/Wish";
import { useLongPress } from "../../../ui/useLongPress";
import { ClipWarnings } from "../parts/ClipWarnings";
import { ClipView } from "../parts/ClipView";
import { MakeButton } from "../parts/MakeButton";
import { saveVideo, showAddress } from "../parts/saveVideo";
import { ShotPicture } from "../parts/ShotPicture";
import tab from "../parts/tab.module.css";
import type { TabProps } from "../TabProps";
import { clipOf, pictureOf } from "../shotRules";

/**
 * Scene and shot come together, since a shot number identifies a shot only within its scene.
 */
interface Props extends TabProps {
  scene: SceneModel;
  shot: ShotModel;
}

export const ClipCard = observer(({ scene, shot, controller, director }: Props) => {
  const { production } = director;
  // The key for everything about this clip: its job, its failure, giving it up and its player.
  const place = shotPlace("clip", scene.id, shot.shotNumber);
  // While this is true, the stop button appears only for a job outside a batch, so a clip of a
  // batch cannot be stopped from its card.
  const isMaking = production.isMaking(place);
  const failure = production.failureAt(place);
  const clip = clipOf(shot);
  // Callers must pass only shots that have a picture; the exclamation mark checks nothing at run
  // time. The picture also serves as the poster of the clip.
  const picture = pictureOf(shot)!;
  return (
    <section className={tab.shot}>
      <p className={tab.chips}>
        <strong>分镜 {shot.shotNumber}</strong>
        {clip && <span className={tab.done}>已生成</span>}
        <ClipWarnings shot={shot} ratio={controller.ratio} />
        {!clip && !isMaking && (
          <button
            type="button"
            className={tab.sign}
            aria-label="查看生成提示词"
            onClick={() => void director.previewClip(scene, shot)}
          >
            <Icon name="eye" size={18} />
          </button>
        )}
      </p>
      <div className={tab.stage}>
        {clip ? (
          <ClipView
            controller={controller}
            place={place}
            url={clip}
            posterUrl={picture}
            label={`分镜${shot.shotNumber}`}
          />
        ) : (
          <>
            <ShotPicture url={picture} />
            <button
              type="button"
              className={tab.invitation}
              disabled={isMaking || director.isPlanning(scene)}
              onClick={() => void director.film(scene, shot)}
            >
              <span>
                {isMaking ? <Spinner size={16} /> : <Icon name="film" size={16} />}
                {isMaking ? "正在生成视频..." : "点击生成视频"}
              </span>
            </button>
          </>
        )}
      </div>
      {failure && <p className={tab.failure}>{failure}</p>}
      <div className={tab.acts}>
        <MakeButton
          icon={clip ? "refresh" : "film"}
          isBusy={isMaking}
          disabled={director.isPlanning(scene)}
          onClick={() => void director.film(scene, shot)}
        >
          {clip ? "重新生成" : "生成视频"}
        </MakeButton>
        {isMaking && !production.jobs.get(place)?.batch && (
          <button type="button" className={tab.act} onClick={() => void production.giveUp(place)}>
            停止
          </button>
        )}
        {clip && <DownloadButton clip={clip} />}
      </div>
    </section>
  );
});

/**
 * A component of its own because it uses a hook, while the button is there only when the shot has
 * a clip.
 */
function DownloadButton({ clip }: { clip: string }) {
  // A long press shows the address of the video, and a plain click saves it.
  const ref = useLongPress<HTMLButtonElement>(() => void showAddress(clip));
  return (
    <button ref={ref} type="button" className={tab.download} onClick={() => void saveVideo(clip)}>
      <Icon name="download" size={16} />
      下载
    </button>
  );
}
