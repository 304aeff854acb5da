import { CachedImage } from "../../../media/CachedImage";

/** The size of a tall picture on a card. */
const SIZE = { width: 160 };

/** A shot's picture in a long list. Its small copy loads sooner and scrolls more smoothly. */
export const Still = ({ url }: { url: string }) => (
  <CachedImage url={url} shown={SIZE} fit="contain" loading="lazy" />
);
