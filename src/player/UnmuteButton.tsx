import { observer } from "mobx-react-lite";
import muted from "./assets/muted.svg";
import type { PlayerCore } from "./PlayerCore";
import { sound } from "./sound";
import styles from "./UnmuteButton.module.css";

/** Shows while the browser lets the video play without its sound. */
export const UnmuteButton = observer(({ player }: { player: PlayerCore }) => {
  if (!sound.isHeldBack || !player.isPlaying) return null;
  return (
    <button type="button" className={styles.button} onClick={sound.giveBack}>
      <img src={muted} alt="" />
      打开声音
    </button>
  );
});
