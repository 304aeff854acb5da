/** A video's place in the list, in pixels from the upper edge of what is in sight. */
export interface VideoFrame {
  readonly postId: string;
  readonly top: number;
  readonly height: number;
}

export interface Look {
  /** How much of the list is in sight, in pixels. */
  readonly height: number;
  readonly isAtTop: boolean;
  /** Nobody has scrolled since the list came on show. */
  readonly isUntouched: boolean;
  /** Where the finger goes: above 0 to later posts, below 0 to earlier ones, 0 at rest. */
  readonly direction: number;
  readonly playing: string | undefined;
}

interface SeenVideo {
  readonly postId: string;
  readonly middle: number;
  /** How much is in sight, in pixels and of the whole. */
  readonly pixels: number;
  readonly share: number;
}

/** Less of a video isn't worth playing. */
const LEAST_SHARE = 0.02;
/** A video with at least this share in sight goes before all that show less of themselves. */
const GOOD_SHARE = 0.35;
/** At rest another video must be so much more in sight to take over. */
const MARGIN = { pixels: 12, share: 0.08 };

/** Which video is to play, of those in the list's order: the one most in sight, in a scroll rather one that the person heads for. */
export function pickVideo(frames: readonly VideoFrame[], look: Look): string | undefined {
  const seen = frames
    .map((frame) => see(frame, look.height))
    .filter(({ share }) => share >= LEAST_SHARE);
  const playing = seen.find(({ postId }) => postId === look.playing);
  // Whoever comes back to a video stays with it.
  if (look.isUntouched && playing) return playing.postId;
  if (look.isAtTop) return seen[0]?.postId;

  const good = seen.filter(({ share }) => share >= GOOD_SHARE);
  const isAhead = ({ middle }: SeenVideo) => (middle - look.height / 2) * look.direction > 0;
  const choice =
    most(good.filter(isAhead), "pixels") ?? most(good, "pixels") ?? most(seen, "share");
  const mayTakeOver = !playing || !choice || look.direction !== 0 || exceeds(choice, playing);
  return (mayTakeOver ? choice : playing)?.postId;
}

function see({ postId, top, height }: VideoFrame, screen: number): SeenVideo {
  const pixels = Math.max(0, Math.min(top + height, screen) - Math.max(top, 0));
  return { postId, middle: top + height / 2, pixels, share: height > 0 ? pixels / height : 0 };
}

/** The earlier one where several are alike. */
function most(videos: readonly SeenVideo[], by: "pixels" | "share"): SeenVideo | undefined {
  const highest = Math.max(...videos.map((video) => video[by]));
  return videos.find((video) => video[by] === highest);
}

const exceeds = (one: SeenVideo, other: SeenVideo) =>
  one.pixels > other.pixels + MARGIN.pixels || one.share > other.share + MARGIN.share;
