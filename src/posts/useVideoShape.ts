import { partOfScreen } from "../media/ShownSize";
import { usePictureShape } from "../media/usePictureShape";
import { videoShapes } from "../player/videoShapes";
import { addressOf } from "./addressOf";
import { type Post, posterOf } from "./Post";

/** If two shapes differ by a smaller share, they count as equal, so that the layout doesn't move. */
const ALIKE = 0.05;

/** Gives `shape` as the width divided by the height. */
export function useVideoShape(post: Post, usual?: number) {
  const { shape, onLoad } = usePictureShape(posterOf(post), partOfScreen(1), usual);
  const own = videoShapes.get(addressOf(post)) ?? shape;
  return { shape: Math.abs(own / shape - 1) < ALIKE ? shape : own, onLoad };
}
