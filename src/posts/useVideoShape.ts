import { partOfScreen } from "../media/ShownSize";
import { usePictureShape } from "../media/usePictureShape";
import { videoShapes } from "../player/videoShapes";
import { addressOf } from "./addressOf";
import { type Post, posterOf } from "./Post";

/** Shapes that differ by less than this count as equal, so that rounding doesn't move the layout. */
const ALIKE = 0.05;

/**
 * Gives a video's shape: its width divided by its height. Until the video has loaded, its poster's shape
 * counts.
 */
export function useVideoShape(post: Post, usual?: number) {
  const { shape, onLoad } = usePictureShape(posterOf(post), partOfScreen(1), usual);
  const own = videoShapes.get(addressOf(post)) ?? shape;
  return { shape: Math.abs(own / shape - 1) < ALIKE ? shape : own, onLoad };
}
