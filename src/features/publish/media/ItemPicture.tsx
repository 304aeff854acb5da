import { observer } from "mobx-react-lite";
import { partOfScreen } from "../../../media/ShownSize";
import { storedMedia } from "../../../media/storedMedia";
import { UniversalImage } from "../../../media/UniversalImage";
import { pictureOf } from "../../../posts/publish/PublishRequest";
import styles from "./ItemPicture.module.css";
import type { MediaItem } from "./MediaItem";

interface Props {
  item: MediaItem;
  /** Shows the whole picture, in front of a blurred copy that fills the frame. */
  isWhole?: boolean;
}

export const ItemPicture = observer(({ item, isWhole = false }: Props) => {
  const { url } = item.plain;
  const source = pictureOf(item.plain) || (url && storedMedia.ossVideoSnapshotUrl(url));
  if (!source && url) return <FirstFrame url={url} />;
  if (!source) return item.isVideo && <span className={styles.black} />;

  const shown = partOfScreen(isWhole ? 1 : 1 / 3, 1);
  const grey = <span className={styles.grey} />;
  // The file may be gone from the phone, while the server still has the picture.
  const stored = url && !item.isVideo && source !== url;
  const errorView = stored ? <UniversalImage source={url} shown={shown} errorView={grey} /> : grey;
  const placeholder = item.isVideo ? <span className={styles.black} /> : grey;
  const look = { source, shown, isOwn: true, errorView, placeholder };
  if (!isWhole) return <UniversalImage {...look} />;
  return (
    <span className={styles.whole}>
      <UniversalImage {...look} />
      <UniversalImage {...look} fit="contain" />
    </span>
  );
});

/** Shows a video's first frame, for videos of which the server makes no snapshot. */
function FirstFrame({ url }: { url: string }) {
  const src = `${storedMedia.normalizePlaybackUrl(url)}#t=0.001`;
  return <video className={styles.frame} src={src} preload="metadata" muted playsInline />;
}
