import { CachedImage } from "../../../media/CachedImage";

/** The size of a tall picture on a card. */
const SIZE = { width: 160 };

/** A small copy of a shot's picture. It loads sooner, and a long list of them scrolls more smoothly. */
export const ShotPicture = ({ url }: { url: string }) => (
  <CachedImage url={url} shown={SIZE} fit="contain" loading="lazy" />
);
