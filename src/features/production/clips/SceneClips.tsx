/*
 * Shows one scene as a card that folds, with a clip card for each shot that has a picture.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import type { SceneModel } from "../../../api/scripts/SceneModel";
import { Icon } from "../../../ui/Icon";
import tab from "../parts/tab.module.css";
import card from "../shots/SceneShots.module.css";
import { hasPicture, inOrder } from "../shotRules";
import type { TabProps } from "../TabProps";
import { ClipCard } from "./ClipCard";

export const SceneClips = observer(({ scene, ...props }: TabProps & { scene: SceneModel }) => {
  // Holds the person's choice only. Whether the card is open also depends on the pictures, so a
  // scene without any opens by itself once its first picture arrives.
  const [isFolded, setFolded] = useState(false);
  const shots = inOrder(scene.shots).filter(hasPicture);
  // The button is disabled without pictures. When it can be tapped, isOpen is the opposite of
  // isFolded, so passing isOpen to setFolded toggles the card.
  const isOpen = !isFolded && shots.length > 0;
  return (
    <article className={tab.card}>
      <button
        type="button"
        className={card.head}
        disabled={shots.length === 0}
        aria-expanded={isOpen}
        onClick={() => setFolded(isOpen)}
      >
        <span>场景 {scene.sceneNumber}</span>
        <strong>
          第{props.controller.episode!.episodeNumber}集 - {scene.location || "未知位置"}
        </strong>
        {shots.length > 0 ? (
          <>
            <small>{shots.length} 个分镜</small>
            <Icon name="chevronRight" size={16} />
          </>
        ) : (
          <small data-none>{scene.shots.length > 0 ? "请先生成图片" : "暂无分镜"}</small>
        )}
      </button>
      {isOpen && (
        <>
          <p className={card.text}>{scene.description}</p>
          {shots.map((shot) => (
            <ClipCard key={shot.shotNumber} scene={scene} shot={shot} {...props} />
          ))}
        </>
      )}
    </article>
  );
});
