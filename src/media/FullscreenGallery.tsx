import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from "react";
import { usePage } from "../kernel/PageContext";
import { pages } from "../kernel/PageStack";
import { haptics } from "../platform/haptics";
import { FingerPager } from "../ui/FingerPager";
import { Spinner } from "../ui/Spinner";
import { trackFingers } from "../ui/trackFingers";
import styles from "./FullscreenGallery.module.css";
import { FullscreenSwipeDismiss } from "./FullscreenSwipeDismiss";
import { imageAddress } from "./imageAddress";
import { defaultCache } from "./imageCaches";
import type { PictureSource } from "./ownFile";
import { Picture } from "./Picture";
import { PictureMotion } from "./PictureMotion";
import { fitInside, naturalSize, type Size } from "./placement";
import { saveFullscreenImageToGallery, showFullscreenImageSaveSheet } from "./saveFullscreenImage";
import { UniversalImage } from "./UniversalImage";

const ZOOM = { min: 0.1, max: 10 };

type Tile = HTMLImageElement | null | undefined;

export interface GalleryPicture extends PictureSource {
  /** The name under which it is saved. */
  readonly fileName?: string | undefined;
}

/** The movements of each picture that is there. */
export type GalleryMotions = Map<number, PictureMotion>;

interface Props {
  pictures: readonly GalleryPicture[];
  /** Which one shows. */
  index: number;
  onTurn?: (index: number) => void;
  /** The small picture on the page below, if there is one. */
  tileAt: (index: number) => Tile;
  /** How many quick taps close the gallery. */
  closingTaps: 1 | 2;
  motions: GalleryMotions;
  bars: ReactNode;
}

/** Pictures as large as the screen, for `pages.openOverlay`: zoomed, turned, saved, and dragged away. */
export function FullscreenGallery(props: Props) {
  const { pictures, index, onTurn = () => {}, tileAt, closingTaps, motions, bars } = props;
  const page = usePage();
  const isAtRest = () => !motions.get(index)?.hasRoom;

  function offerToSave() {
    const { fileName, ...source } = pictures[index]!;
    haptics.medium();
    void showFullscreenImageSaveSheet(() => void saveFullscreenImageToGallery(source, fileName));
  }

  function build(at: number) {
    return <ZoomablePicture source={pictures[at]!} at={at} tileAt={tileAt} motions={motions} />;
  }

  return (
    <FullscreenSwipeDismiss
      tile={() => tileAt(index)}
      picture={() => motions.get(index)?.image}
      mayDrag={isAtRest}
      onTap={(count) => count === closingTaps && pages.remove(page)}
      onHold={offerToSave}
      bars={bars}
    >
      <FingerPager
        axis="x"
        index={index}
        count={pictures.length}
        mayTurn={isAtRest}
        onTurn={onTurn}
        build={build}
      />
    </FullscreenSwipeDismiss>
  );
}

interface ZoomableProps extends Pick<Props, "tileAt" | "motions"> {
  source: PictureSource;
  at: number;
}

function ZoomablePicture({ source, at, tileAt, motions }: ZoomableProps) {
  const box = useRef<HTMLDivElement>(null);
  // What the tile shows is already in memory.
  const [address, setAddress] = useState(() => tileAt(at)?.currentSrc);

  // A tile from the web may be a smaller copy.
  useEffect(() => {
    if (!address?.startsWith("http")) return;
    const whole = new Image();
    whole.src = imageAddress(String(source.source), defaultCache) ?? "";
    if (!whole.src || whole.src === address) return;
    let isCurrent = true;
    const show = () => isCurrent && setAddress(whole.src);
    whole.decode().then(show, () => {});
    return () => void (isCurrent = false);
  }, [address, source.source]);

  useLayoutEffect(() => {
    const element = box.current!;
    const sizeIn = (frame: Size) => {
      const picture = element.querySelector("img");
      return picture?.naturalWidth ? fitInside(naturalSize(picture), frame) : frame;
    };
    const motion = new PictureMotion(element, element.parentElement!, { ...ZOOM, sizeIn });
    motions.set(at, motion);
    const stop = trackFingers(element, motion);
    return () => {
      stop();
      motions.delete(at);
    };
  }, [at, motions]);

  const look = {
    fit: "contain",
    fade: false,
    placeholder: <Waiting />,
    errorView: <Broken />,
  } as const;

  return (
    <div ref={box} className={styles.picture} onContextMenu={(event) => event.preventDefault()}>
      {address ? <Picture src={address} {...look} /> : <UniversalImage {...source} {...look} />}
    </div>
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
