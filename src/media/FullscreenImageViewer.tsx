import { useEffect, useRef, useState } from "react";
import { usePage } from "../kernel/PageContext";
import { pages } from "../kernel/PageStack";
import { haptics } from "../platform/haptics";
import { Icon } from "../ui/Icon";
import { Spinner } from "../ui/Spinner";
import { trackFingers } from "../ui/trackFingers";
import styles from "./FullscreenImageViewer.module.css";
import { FullscreenSwipeDismiss } from "./FullscreenSwipeDismiss";
import type { PictureSource } from "./ownFile";
import { Picture } from "./Picture";
import { PictureMotion } from "./PictureMotion";
import { fitInside, naturalSize, type Size } from "./placement";
import { saveFullscreenImageToGallery, showFullscreenImageSaveSheet } from "./saveFullscreenImage";
import { UniversalImage } from "./UniversalImage";

const ZOOM = { min: 0.1, max: 10 };

interface Props extends PictureSource {
  /** The name under which it is saved. */
  fileName?: string;
  /** The small picture that was tapped. */
  tile?: HTMLImageElement | null;
}

/** Opens a picture over the page on show, out of the small one if there is one. */
export function openFullscreenImage(props: Props): Promise<void> {
  return pages.openOverlay(<FullscreenImageViewer {...props} />).then(() => {});
}

function FullscreenImageViewer({ tile, fileName, ...source }: Props) {
  const page = usePage();
  const box = useRef<HTMLDivElement>(null);
  const motion = useRef<PictureMotion>(null);
  // What the tile shows is already in memory.
  const [address] = useState(tile?.currentSrc);
  const image = () => box.current?.querySelector("img");
  const close = () => pages.remove(page);

  useEffect(() => {
    const element = box.current!;
    const sizeIn = (frame: Size) => {
      const picture = element.querySelector("img");
      return picture?.naturalWidth ? fitInside(naturalSize(picture), frame) : frame;
    };
    motion.current = new PictureMotion(element, element.parentElement!, { ...ZOOM, sizeIn });
    return trackFingers(element, motion.current);
  }, []);

  function offerToSave() {
    haptics.medium();
    void showFullscreenImageSaveSheet(() => void saveFullscreenImageToGallery(source, fileName));
  }

  const look = {
    fit: "contain",
    fade: false,
    placeholder: <Waiting />,
    errorView: <Broken />,
  } as const;

  return (
    <FullscreenSwipeDismiss
      tile={() => tile}
      picture={image}
      mayDrag={() => !motion.current?.hasRoom}
      onTap={(count) => count === 2 && close()}
      onHold={offerToSave}
      bars={
        <div className={styles.bar}>
          <button type="button" aria-label="关闭" onClick={close}>
            <Icon name="close" />
          </button>
          <button type="button" aria-label="还原大小" onClick={() => motion.current?.reset()}>
            <Icon name="refresh" />
          </button>
        </div>
      }
    >
      <div ref={box} className={styles.picture} onContextMenu={(event) => event.preventDefault()}>
        {address ? <Picture src={address} {...look} /> : <UniversalImage {...source} {...look} />}
      </div>
    </FullscreenSwipeDismiss>
  );
}

const Waiting = () => (
  <span className={styles.waiting}>
    <Spinner size={36} />
  </span>
);

const Broken = () => (
  <span className={styles.broken}>
    <span>图片加载失败</span>
  </span>
);
