import { CachedImage } from "../../../media/CachedImage";
import { storedMedia } from "../../../media/storedMedia";

/** Sharp for a tall picture on its stage. */
const WIDTH = 480;

/** A shot's picture among many: a small copy scrolls smoothly, and is there sooner. */
export const Still = ({ url }: { url: string }) => (
  <CachedImage url={storedMedia.thumbnailUrl(url, WIDTH)} fit="contain" loading="lazy" />
);
