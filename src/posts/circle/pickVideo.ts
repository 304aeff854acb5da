export interface VideoFrame {
  readonly postId: string;
  /** In pixels from the upper edge of the visible part of the list. */
  readonly top: number;
  readonly height: number;
}

export interface Look {
  /** The height of the visible part of the list, in pixels. */
  readonly height: number;
  readonly isAtTop: boolean;
  /** Whether the list hasn't scrolled since it became visible. */
  readonly isUntouched: boolean;
  /** The scroll direction: above 0 towards later posts, below 0 towards earlier ones, 0 at rest. */
  readonly direction: number;
  readonly playing: string | undefined;
}

interface SeenVideo {
  readonly postId: string;
  readonly middle: number;
  /** The visible height in pixels. `share` is its part of the whole height. */
  readonly pixels: number;
  readonly share: number;
}

const LEAST_SHARE = 0.02;
/** Videos with at least this visible share are usually preferred to all others. */
const GOOD_SHARE = 0.35;
const MARGIN = { pixels: 12, share: 0.08 };

export function pickVideo(frames: readonly VideoFrame[], look: Look): string | undefined {
  const seen = frames
    .map((frame) => see(frame, look.height))
    .filter(({ share }) => share >= LEAST_SHARE);
  const playing = seen.find(({ postId }) => postId === look.playing);
  // When the person returns to the list, its video continues.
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

function most(videos: readonly SeenVideo[], by: "pixels" | "share"): SeenVideo | undefined {
  const highest = Math.max(...videos.map((video) => video[by]));
  return videos.find((video) => video[by] === highest);
}

const exceeds = (one: SeenVideo, other: SeenVideo) =>
  one.pixels > other.pixels + MARGIN.pixels || one.share > other.share + MARGIN.share;
