import { CachedImage } from "../../../media/CachedImage";
import { OssUrlHelper } from "../../../media/OssUrlHelper";

/** Sharp for a tall picture on its stage. */
const WIDTH = 480;

/** A shot's picture among many: a small copy scrolls smoothly, and is there sooner. */
export const Still = ({ url }: { url: string }) => (
  <CachedImage url={OssUrlHelper.thumbnailUrl(url, WIDTH)} fit="contain" loading="lazy" />
);
