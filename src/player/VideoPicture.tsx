import { observer } from "mobx-react-lite";
import { useLayoutEffect, useRef } from "react";
import type { PlayerCore } from "./PlayerCore";
import styles from "./VideoPicture.module.css";

interface Props {
  player: PlayerCore | undefined;
  fit?: "cover" | "contain";
}

/** The video itself, from its first picture on; until then what lies below shows through. */
export const VideoPicture = observer(({ player, fit = "cover" }: Props) => {
  const place = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => player?.showIn(place.current!), [player]);
  return (
    <div
      ref={place}
      className={styles.picture}
      data-fit={fit}
      data-shown={player?.hasPicture ?? false}
    />
  );
});
