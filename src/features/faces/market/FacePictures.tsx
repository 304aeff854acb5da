/*
 * Shows a face's pictures in a strip, or an icon if there are none, and opens the tapped one full
 * screen among the others.
 */
import { CachedImage } from "../../../media/CachedImage";
import { openFullscreenPictures } from "../../../media/FullscreenPictures";
import { PictureStrip } from "../../../media/PictureStrip";
import { partOfScreen } from "../../../media/ShownSize";
import { Icon } from "../../../ui/Icon";
import styles from "./FacePictures.module.css";

/**
 * Only the first picture loads eagerly. The url is the key, so it must not occur twice. Places
 * count from 0 but are read out from 1: index 1 of three is "2/3".
 */
export function FacePictures({ urls }: { urls: readonly string[] }) {
  return (
    <div className={styles.pictures}>
      {urls.length === 0 && <Icon name="person" size={72} />}
      <PictureStrip urls={urls}>
        {(url, index, strip) => (
          <button
            key={url}
            type="button"
            aria-label={`查看大图 ${index + 1}/${urls.length}`}
            onClick={() => openFullscreenPictures({ urls, start: index, ...strip })}
          >
            <CachedImage url={url} shown={partOfScreen(1)} loading={index > 0 ? "lazy" : "eager"} />
          </button>
        )}
      </PictureStrip>
    </div>
  );
}
