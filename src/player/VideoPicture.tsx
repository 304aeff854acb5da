/*
 * Gives a player a box to show its video in, and puts an optional still before that box. The box
 * is there even without a player, marked as not shown.
 */
import { observer } from "mobx-react-lite";
import { useLayoutEffect, useRef } from "react";
import type { PlayerCore } from "./PlayerCore";
import { Still } from "./Still";
import styles from "./VideoPicture.module.css";

interface Props {
  player: PlayerCore | undefined;
  still?: HTMLCanvasElement | undefined;
  fit?: "cover" | "contain";
}

export const VideoPicture = observer(({ player, still, fit = "cover" }: Props) => {
  const place = useRef<HTMLDivElement>(null);
  // Runs before the browser paints. What `showIn` returns goes to React as the effect's cleanup.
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
