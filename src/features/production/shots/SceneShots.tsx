/*
 * Shows one scene as a card that folds, with buttons to plan its shots and to paint their
 * pictures. The card keeps only its folding to itself: jobs are started through the director,
 * while their progress and failures are read back from its production. Since the component is an
 * observer, observable changes that it reads there or in the scene render it anew. Unfolded, it
 * lists the shots by number.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import type { SceneModel } from "../../../api/scripts/SceneModel";
import { describeScene } from "../../../scripts/describeScene";
import { Icon } from "../../../ui/Icon";
import { type Director, paintingOf } from "../Director";
import { placeOf } from "../jobs/Wish";
import { BatchProgress } from "../parts/BatchProgress";
import { MakeButton } from "../parts/MakeButton";
import tab from "../parts/tab.module.css";
import { hasPicture, inOrder } from "../shotRules";
import { ShotCard } from "./ShotCard";
import styles from "./SceneShots.module.css";

interface Props {
  scene: SceneModel;
  director: Director;
  /** Whether this is the first scene with shots. */
  isFirst: boolean;
}

export const SceneShots = observer(({ scene, director, isFirst }: Props) => {
  // Stays undefined until the first tap. Until then the card follows `isFirst`, so it can fold or
  // unfold when another scene becomes the first with shots; afterwards the person's choice holds.
  const [opened, setOpened] = useState<boolean>();
  const { production } = director;
  const { sceneNumber, location, shots } = scene;
  // Without shots the card stays folded, whatever was chosen: `opened` undefined, `isFirst` true
  // and 0 shots give false, and the same card unfolds once shots arrive.
  const isOpen = (opened ?? isFirst) && shots.length > 0;
  // Both the busy state and the failure of the planning are looked up under this one place.
  const place = placeOf({ kind: "shots", sceneId: scene.id });
  const painting = paintingOf(scene);
  // Compared with undefined, not tested for truth, so that a batch whose progress is a falsy value
  // would still count as running.
  const isPainting = production.progressOf(painting) !== undefined;
  const failure = production.failureAt(place);

  return (
    <article className={tab.card}>
      <button
        type="button"
        className={styles.head}
        disabled={shots.length === 0}
        aria-expanded={isOpen}
        onClick={() => setOpened(!isOpen)}
      >
        <span>场景 {sceneNumber}</span>
        <strong>{location || "未知位置"}</strong>
        {shots.length > 0 && (
          <>
            <small>{shots.length}个镜头</small>
            <Icon name="chevronRight" size={16} />
          </>
        )}
      </button>
      <p className={styles.text} data-open={isOpen}>
        {describeScene(scene) || "缺乏内容描述"}
      </p>
      <div className={tab.acts}>
        <MakeButton
          icon={shots.length > 0 ? "refresh" : "film"}
          isBusy={production.isMaking(place)}
          disabled={director.isShooting(scene)}
          onClick={() => void director.planScene(scene)}
        >
          {shots.length > 0 ? "重新生成分镜" : "生成分镜"}
        </MakeButton>
        {shots.length > 0 && (
          <MakeButton
            icon="picture"
            isMain={!shots.every(hasPicture)}
            isBusy={isPainting}
            busyLabel="生成图片中..."
            disabled={director.isPlanning(scene)}
            onClick={() => void director.paintScene(scene)}
          >
            {shots.every(hasPicture) ? "重新生成图片" : "生成图片"}
          </MakeButton>
        )}
      </div>
      {failure && <p className={tab.failure}>{failure}</p>}
      {shots.length === 0 && !production.isMaking(place) && (
        <p className={styles.hint}>点击"生成分镜头"按钮开始生成</p>
      )}
      {isPainting && (
        <div className={styles.progress}>
          <BatchProgress production={production} batchId={painting} />
        </div>
      )}
      {isOpen &&
        inOrder(shots).map((shot) => (
          <ShotCard key={shot.shotNumber} scene={scene} shot={shot} director={director} />
        ))}
    </article>
  );
});
