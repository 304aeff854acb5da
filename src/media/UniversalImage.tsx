/*
 * Shows a picture from either kind of source: `ownFile` decides whether it is a local file, and
 * anything else is loaded as an address.
 */
import { CachedImage } from "./CachedImage";
import { LocalImage } from "./LocalImage";
import { ownFile, type PictureSource } from "./ownFile";
import type { PictureLook } from "./Picture";
import type { ShownSize } from "./ShownSize";
import styles from "./UniversalImage.module.css";

interface Props extends PictureSource, PictureLook {
  shown: ShownSize;
}

export function UniversalImage({ source, isOwn, shown: size, ...look }: Props) {
  const file = ownFile({ source, isOwn });
  // The default comes first, so that an `errorView` from the caller replaces it.
  const shown = { errorView: <span className={styles.broken} />, ...look };
  return file ? (
    <LocalImage file={file} {...shown} />
  ) : (
    <CachedImage url={String(source)} shown={size} {...shown} />
  );
}
