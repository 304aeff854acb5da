/*
 * Shows a picture that fingers can zoom and move within its parent element. If the address of a
 * loaded copy is known, that copy shows first and gives way to one of the wanted size; otherwise
 * `UniversalImage` loads the source. A `PictureMotion` transforms the box and is shared through
 * `motions` for as long as the picture is mounted.
 */
import { useEffect, useLayoutEffect, useRef, useState } from "react";
import { Spinner } from "../ui/Spinner";
import { trackFingers } from "../ui/trackFingers";
import { imageAddress } from "./imageAddress";
import type { PictureSource } from "./ownFile";
import { Picture } from "./Picture";
import { PictureMotion } from "./PictureMotion";
import { fitInside, naturalSize, type Size } from "./placement";
import type { ShownSize } from "./ShownSize";
import { UniversalImage } from "./UniversalImage";
import styles from "./ZoomablePicture.module.css";

/** The motion of each picture that is mounted, by its index. */
export type GalleryMotions = Map<number, PictureMotion>;

interface Props {
  source: PictureSource;
  shown?: ShownSize;
  at: number;
  motions: GalleryMotions;
  zoom: { readonly min: number; readonly max: number };
  /** The address of a copy to show first. */
  known?: string | undefined;
}

export function ZoomablePicture({ source, shown = "whole", at, motions, zoom, known }: Props) {
  const box = useRef<HTMLDivElement>(null);
  const [address, setAddress] = useState(known);

  // Replaces a small copy once one of the right size has loaded.
  useEffect(() => {
    // Without a known web address there is no copy to replace.
    if (!address?.startsWith("http")) return;
    const whole = new Image();
    whole.src = imageAddress(String(source.source), shown) ?? "";
    // After the swap the effect runs again and ends here, because both addresses are then the
    // same.
    if (!whole.src || whole.src === address) return;
    let isCurrent = true;
    const show = () => isCurrent && setAddress(whole.src);
    // If loading fails, the copy stays.
    whole.decode().then(show, () => {});
    // Keeps a slow picture from replacing the one of a later source.
    return () => void (isCurrent = false);
  }, [address, shown, source.source]);

  useLayoutEffect(() => {
    const element = box.current!;
    const sizeIn = (frame: Size) => {
      // Looked up on each call, because the `img` element can change. Until it has a natural size,
      // the frame's size stands in, so at scale 1 a single finger has nothing to move.
      const picture = element.querySelector("img");
      return picture?.naturalWidth ? fitInside(naturalSize(picture), frame) : frame;
    };
    // The parent is the visible frame that limits the movement, so its size matters here.
    const motion = new PictureMotion(element, element.parentElement!, { ...zoom, sizeIn });
    motions.set(at, motion);
    const stop = trackFingers(element, motion);
    return () => {
      stop();
      // `at`, `motions` and `zoom` must keep their identity between renders, or the motion starts
      // anew at rest.
      motions.delete(at);
    };
  }, [at, motions, zoom]);

  const look = {
    fit: "contain",
    fade: false,
    placeholder: <Waiting />,
    errorView: <Broken />,
  } as const;

  return (
    <div ref={box} className={styles.picture} onContextMenu={(event) => event.preventDefault()}>
      {address ? (
        <Picture src={address} {...look} />
      ) : (
        <UniversalImage {...source} shown={shown} {...look} />
      )}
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
