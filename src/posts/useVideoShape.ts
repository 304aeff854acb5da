import { partOfScreen } from "../media/ShownSize";
import { usePictureShape } from "../media/usePictureShape";
import { videoShapes } from "../player/videoShapes";
import { addressOf } from "./addressOf";
import { type Post, posterOf } from "./Post";

/** Less of a difference may come from rounding, and nothing is to move for it. */
const ALIKE = 0.05;

/**
 * The shape of a video's frame, and what to tell it once its poster is there. The poster has the video's own
 * shape, unless its author has chosen another picture. For an observer: only a loaded video shows that.
 */
export function useVideoShape(post: Post, usual?: number) {
  const { shape, onLoad } = usePictureShape(posterOf(post), partOfScreen(1), usual);
  const own = videoShapes.get(addressOf(post)) ?? shape;
  return { shape: Math.abs(own / shape - 1) < ALIKE ? shape : own, onLoad };
}
