/*
 * Wraps a cached picture in a button that waits out a possible double tap before opening it.
 */
import { CachedImage } from "../../../media/CachedImage";
import type { PictureLook } from "../../../media/Picture";
import { type ShownSize } from "../../../media/ShownSize";
import styles from "./PictureButton.module.css";
import { SingleTapButton } from "./SingleTapButton";

interface Props extends Pick<PictureLook, "loading" | "onLoad" | "fit" | "alt"> {
  url: string;
  shown: ShownSize;
  onOpen: () => void;
}

export const PictureButton = ({ url, onOpen, ...look }: Props) => (
  <SingleTapButton
    className={styles.picture}
    aria-label={`查看大图 ${look.alt ?? ""}`.trim()}
    onTap={onOpen}
  >
    <CachedImage url={url} placeholder={<span />} {...look} />
  </SingleTapButton>
);
