import { CachedImage } from "../../../media/CachedImage";

/** Sharp for a tall picture on its stage. */
const SIZE = { width: 160 };

/** A shot's picture among many: a small copy scrolls smoothly, and is there sooner. */
export const Still = ({ url }: { url: string }) => (
  <CachedImage url={url} shown={SIZE} fit="contain" loading="lazy" />
);
