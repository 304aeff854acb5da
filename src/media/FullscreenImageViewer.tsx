import { useState } from "react";
import { usePage } from "../kernel/PageContext";
import { pages } from "../kernel/PageStack";
import { Icon } from "../ui/Icon";
import { FullscreenGallery, type GalleryMotions, type GalleryPicture } from "./FullscreenGallery";
import styles from "./FullscreenImageViewer.module.css";

interface Props extends GalleryPicture {
  /** The small picture that was tapped. */
  tile?: HTMLImageElement | null;
}

/** Opens a picture over the page on show, out of the small one if there is one. */
export function openFullscreenImage(props: Props): Promise<void> {
  return pages.openOverlay(<FullscreenImageViewer {...props} />).then(() => {});
}

function FullscreenImageViewer({ tile, ...picture }: Props) {
  const page = usePage();
  const [motions] = useState<GalleryMotions>(() => new Map());
  return (
    <FullscreenGallery
      pictures={[picture]}
      index={0}
      tileAt={() => tile}
      closingTaps={2}
      motions={motions}
      bars={
        <div className={styles.bar}>
          <button type="button" aria-label="关闭" onClick={() => pages.remove(page)}>
            <Icon name="close" />
          </button>
          <button type="button" aria-label="还原大小" onClick={() => motions.get(0)?.reset()}>
            <Icon name="refresh" />
          </button>
        </div>
      }
    />
  );
}
