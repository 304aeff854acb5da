import { observer } from "mobx-react-lite";
import { useLayoutEffect, useRef } from "react";
import type { PlayerCore } from "./PlayerCore";
import { Still } from "./Still";
import styles from "./VideoPicture.module.css";

interface Props {
  player: PlayerCore | undefined;
  /** What was seen last of the video. It shows until the video does, and again once the player is gone. */
  still?: HTMLCanvasElement | undefined;
  fit?: "cover" | "contain";
}

/** The video itself, from its first picture on; until then what lies below shows through. */
export const VideoPicture = observer(({ player, still, fit = "cover" }: Props) => {
  const place = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => player?.showIn(place.current!), [player]);
  return (
    <>
      {still && <Still picture={still} />}
      <div
        ref={place}
        className={styles.picture}
        data-fit={fit}
        data-shown={player?.hasPicture ?? false}
      />
    </>
  );
});
