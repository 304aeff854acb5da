import { useState } from "react";
import { pages } from "../kernel/PageStack";
import { CloseButton } from "../ui/CloseButton";
import { Icon } from "../ui/Icon";
import { Spinner } from "../ui/Spinner";
import { FullscreenGallery, type GalleryPicture } from "./FullscreenGallery";
import { saveFullscreenImageToGallery } from "./saveFullscreenImage";
import styles from "./FullscreenImageViewer.module.css";
import type { GalleryMotions } from "./ZoomablePicture";

interface Props extends GalleryPicture {
  tile?: HTMLImageElement | null;
  /** Whether to show a download button. A long press on the picture offers to save it in any case. */
  canDownload?: boolean;
  /** A text such as "1/1" for the bar at the top. */
  position?: string;
  closingTaps?: 1 | 2;
}

/** `tile` is the small picture that was tapped, if any: the large one grows out of it. */
export function openFullscreenImage(props: Props): Promise<void> {
  return pages.openOverlay(<FullscreenImageViewer {...props} />).then(() => {});
}

function FullscreenImageViewer(props: Props) {
  const { tile, canDownload = false, position, closingTaps = 2, ...picture } = props;
  const [motions] = useState<GalleryMotions>(() => new Map());
  return (
    <FullscreenGallery
      pictures={[picture]}
      index={0}
      tileAt={() => tile}
      closingTaps={closingTaps}
      motions={motions}
      bars={
        <div className={styles.bar}>
          <CloseButton />
          {position && <span className={styles.count}>{position}</span>}
          <button type="button" aria-label="还原大小" onClick={() => motions.get(0)?.reset()}>
            <Icon name="refresh" />
          </button>
          {canDownload && <DownloadButton {...picture} />}
        </div>
      }
    />
  );
}

function DownloadButton({ fileName, ...source }: GalleryPicture) {
  const [isBusy, setBusy] = useState(false);

  async function download() {
    setBusy(true);
    await saveFullscreenImageToGallery(source, fileName);
    setBusy(false);
  }

  return (
    <button
      type="button"
      aria-label={isBusy ? "下载中" : "下载"}
      disabled={isBusy}
      onClick={() => void download()}
    >
      {isBusy ? <Spinner size={20} /> : <Icon name="download" />}
    </button>
  );
}
