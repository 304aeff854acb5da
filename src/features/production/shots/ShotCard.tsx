/*
 * Shows one shot within its scene: its facts, its prompt, its present picture and the buttons that
 * make or choose one. What the person does goes to the director, and the job's state comes back
 * through the production under the place of this shot. The picture shown follows the shared rule
 * in `pictureOf`, so the chosen one comes before the first generated one.
 */
import { observer } from "mobx-react-lite";
import type { SceneModel } from "../../../api/scripts/SceneModel";
import type { ShotModel } from "../../../api/scripts/ShotModel";
import { ImageViewer } from "../../../media/ImageViewer";
import { partOfScreen } from "../../../media/ShownSize";
import { Icon } from "../../../ui/Icon";
import type { Director } from "../Director";
import { shotPlace } from "../jobs/Wish";
import { MakeButton } from "../parts/MakeButton";
import tab from "../parts/tab.module.css";
import { pictureOf } from "../shotRules";
import { choosePicture } from "./PictureSheet";
import styles from "./ShotCard.module.css";

interface Props {
  scene: SceneModel;
  shot: ShotModel;
  director: Director;
}

export const ShotCard = observer(({ scene, shot, director }: Props) => {
  const { shotNumber, shotType, duration, description, imagePrompt, generatedImages } = shot;
  const { production } = director;
  // Built from the kind, the scene and the shot's number, so that the busy state and the failure
  // read below belong to this shot's picture alone and not to its neighbours.
  const place = shotPlace("picture", scene.id, shotNumber);
  const isMaking = production.isMaking(place);
  const failure = production.failureAt(place);
  const picture = pictureOf(shot);

  // Waits for the sheet and gives the director only a real address; if the sheet yields undefined,
  // the shot keeps its picture.
  async function choose() {
    const url = await choosePicture(shot);
    if (url) await director.choosePicture(scene, shot, url);
  }

  // The counter and the button for choosing need at least two generated pictures; with three, of
  // which the second is shown, the counter reads 2 / 3. Making a picture needs an image prompt or,
  // failing that, a description. While the scene's shots are being planned, both making a picture
  // and editing the prompt are disabled.
  return (
    <section className={tab.shot}>
      <p className={tab.chips}>
        <strong>镜头{shotNumber}</strong>
        <span>{shotType}</span>
        <span>{duration}s</span>
        {picture && <span className={tab.done}>已生成</span>}
      </p>
      <p className={styles.text}>{description}</p>
      <div className={styles.prompt}>
        <span>图片提示词:</span>
        <button
          type="button"
          disabled={director.isPlanning(scene)}
          onClick={() => void director.describePicture(scene, shot)}
        >
          <Icon name="write" size={14} />
          编辑
        </button>
        <p>{imagePrompt || "无提示词"}</p>
      </div>
      {picture && (
        <div className={tab.stage}>
          <ImageViewer
            source={picture}
            shown={partOfScreen(1)}
            alt={`镜头${shotNumber}`}
            fit="contain"
            loading="lazy"
            enableFullscreen
          />
          {generatedImages.length > 1 && (
            <span className={styles.count}>
              {generatedImages.indexOf(picture) + 1} / {generatedImages.length}
            </span>
          )}
        </div>
      )}
      {failure && <p className={tab.failure}>{failure}</p>}
      <div className={tab.acts}>
        {generatedImages.length > 1 && (
          <button type="button" className={tab.act} onClick={() => void choose()}>
            <Icon name="grid" size={16} />
            选择图片
          </button>
        )}
        <MakeButton
          icon={picture ? "refresh" : "picture"}
          isBusy={isMaking}
          disabled={(!imagePrompt && !description) || director.isPlanning(scene)}
          onClick={() => void director.paint(scene, shot)}
        >
          {picture ? "重新生成" : "生成图片"}
        </MakeButton>
      </div>
    </section>
  );
});
