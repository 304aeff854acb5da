import { PlayerCore } from "./PlayerCore";

/** Phones can decode only a few videos at a time. */
const MAX_PLAYERS = 5;

const free: PlayerCore[] = [];
/** Players in use, the longest-lent first. Each has a function that calls it back. */
const lent = new Map<PlayerCore, () => void>();
/** The player that loads the next page's video ahead of time. It isn't lent yet. */
let ready: PlayerCore | undefined;

/** Uses players again: a `<video>` element that a tap has started once may play with sound later. */
export const players = {
  /** Loads a video before its page has opened, from a position in seconds. */
  prepare(url: string, position = 0): void {
    if (!url || ready?.url === url) return;
    ready ??= next();
    ready.open(url);
    if (position > 0) ready.seek(position);
  },

  /** `onRecall` is called when another video needs the player. It must call `give` at once. */
  take(url: string, onRecall: () => void): PlayerCore {
    const player = ready?.url === url ? ready : next();
    if (player === ready) ready = undefined;
    else player.open(url);
    lent.set(player, onRecall);
    return player;
  },

  give(player: PlayerCore): void {
    lent.delete(player);
    player.close();
    // The last user may have muted the player, or made the video loop.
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
