import { CachedImage } from "../../../media/CachedImage";

/** The width of a 9:16 picture on a shot's card. */
const SIZE = { width: 160 };

export const ShotPicture = ({ url }: { url: string }) => (
  <CachedImage url={url} shown={SIZE} fit="contain" loading="lazy" />
);
