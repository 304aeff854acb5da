/*
 * Shows a button that turns on the sound shared by all players, but only while this player plays
 * and nothing is audible.
 */
import { observer } from "mobx-react-lite";
import muted from "./assets/muted.svg";
import type { PlayerCore } from "./PlayerCore";
import { sound } from "./sound";
import styles from "./UnmuteButton.module.css";

export const UnmuteButton = observer(({ player }: { player: PlayerCore }) => {
  // `audible` is also 0 while the browser holds sound back, whatever the volume.
  if (sound.audible > 0 || !player.isPlaying) return null;
  return (
    <button type="button" className={styles.button} onClick={sound.toggleMute}>
      <img src={muted} alt="" />
      打开声音
    </button>
  );
});
