import { PlayerCore } from "./PlayerCore";

/** Phones have few decoders. */
const MAX_PLAYERS = 5;

const free: PlayerCore[] = [];
/** Those in use, the longest first, each with what its user does when it is called back. */
const lent = new Map<PlayerCore, () => void>();
/** Holds the video that was got ready for the next page; not lent yet. */
let ready: PlayerCore | undefined;

/**
 * Players for feeds, which come and go with each swipe. A phone also lets an element that was touched
 * once play with sound: so elements are used again, never made per video.
 */
export const players = {
  /** Gets a video ready whose page is still on its way, from a position in seconds. */
  prepare(url: string, position = 0): void {
    if (!url || ready?.url === url) return;
    ready ??= next();
    ready.open(url);
    if (position > 0) ready.seek(position);
  },

  /**
   * Gives a player with the video, ready or on its way. It stays until it is given back: `onRecall` has
   * to do that at once, when a page above needs a player more than the one below.
   */
  take(url: string, onRecall: () => void): PlayerCore {
    const player = ready?.url === url ? ready : next();
    if (player === ready) ready = undefined;
    else player.open(url);
    lent.set(player, onRecall);
    return player;
  },

  /** Lets go of the video; the player serves the next. */
  give(player: PlayerCore): void {
    lent.delete(player);
    player.close();
    // Its last user may have muted it or made it loop.
    player.setMuted(false);
    player.video.loop = false;
    free.push(player);
  },
};

function next(): PlayerCore {
  const inUse = lent.size + (ready ? 1 : 0);
  if (free.length === 0 && inUse >= MAX_PLAYERS) lent.values().next().value!();
  return free.pop() ?? new PlayerCore();
}
