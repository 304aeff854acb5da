import { PlayerCore } from "./PlayerCore";

const free: PlayerCore[] = [];

/**
 * Players for feeds, which come and go with each swipe. A phone has few decoders, and lets an element
 * that was touched once play with sound: so elements are used again, never made per video.
 */
export const players = {
  take(): PlayerCore {
    return free.pop() ?? new PlayerCore();
  },

  /** Lets go of the video; the player serves the next. */
  give(player: PlayerCore): void {
    player.close();
    // The last one may have had it silent, or begin again by itself.
    player.setVolume(1);
    player.video.loop = false;
    free.push(player);
  },
};
