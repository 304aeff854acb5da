/*
 * Shows one picture in a box that has a shape before the picture loads and takes the real one
 * through onLoad.
 */
import type { Ref } from "react";
import { partOfScreen } from "../../../media/ShownSize";
import { usePictureShape } from "../../../media/usePictureShape";
import { PictureButton } from "./PictureButton";
import styles from "./WholePicture.module.css";

interface Props {
  url: string;
  loading?: "lazy" | "eager";
  /** The width divided by the height. */
  usualShape?: number;
  onOpen: () => void;
  ref?: Ref<HTMLDivElement>;
}

/**
 * What remains in picture is url, loading and onOpen, which go to PictureButton unchanged.
 */
export function WholePicture({ usualShape, ref, ...picture }: Props) {
  const shown = partOfScreen(1);
  const { shape, onLoad } = usePictureShape(picture.url, shown, usualShape);
  return (
    <div ref={ref} className={styles.place} style={{ aspectRatio: shape }}>
      <PictureButton {...picture} shown={shown} onLoad={onLoad} />
    </div>
  );
}
