import { type MouseEvent, useEffect, useRef } from "react";
import { CachedImage } from "../../../media/CachedImage";
import { openFullscreenImage } from "../../../media/FullscreenImageViewer";
import type { PictureLook } from "../../../media/Picture";
import { DOUBLE_TAP_MS } from "./DoubleTapHearts";
import styles from "./PictureButton.module.css";

interface Props extends Pick<PictureLook, "loading" | "onLoad" | "alt"> {
  url: string;
}

/** A picture that fills its place. A tap shows it as large as the screen, once it can't become a double tap. */
export function PictureButton({ url, ...look }: Props) {
  const lastTap = useRef(-Infinity);
  const opening = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(opening.current), []);

  function tap({ currentTarget, timeStamp, detail }: MouseEvent) {
    const tile = currentTarget.querySelector("img");
    const open = () => void openFullscreenImage({ source: url, tile });
    const isByKeyboard = detail === 0;
    if (isByKeyboard) return open();

    clearTimeout(opening.current);
    const isAlone = timeStamp - lastTap.current > DOUBLE_TAP_MS;
    lastTap.current = timeStamp;
    if (isAlone) opening.current = setTimeout(open, DOUBLE_TAP_MS);
  }

  return (
    <button
      type="button"
      className={styles.picture}
      aria-label={`查看大图 ${look.alt ?? ""}`.trim()}
      onClick={tap}
    >
      <CachedImage url={url} fit="contain" placeholder={<span />} {...look} />
    </button>
  );
}
