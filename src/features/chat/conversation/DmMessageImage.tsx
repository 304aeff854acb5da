/*
 * Shows a picture message as a button that opens the picture full screen. The message content is
 * either a picture's address or just a size, which gives the box its proportions while there is
 * nothing to show. usePictureShape supplies the ratio for the box, starting from the one in the
 * content or from a square, and is told the loaded size through the thumbnail's onLoad.
 */
import { useEffect, useRef, useState } from "react";
import type { DmMessage } from "../../../chat/DmMessage";
import { isSizeOnly, aspectRatioIn } from "../../../chat/pictureSize";
import { openFullscreenImage } from "../../../media/FullscreenImageViewer";
import { precacheImages } from "../../../media/precacheImages";
import { UniversalImage } from "../../../media/UniversalImage";
import { usePictureShape } from "../../../media/usePictureShape";
import { Spinner } from "../../../ui/Spinner";
import styles from "./DmMessageImage.module.css";

const LONGEST_SIDE = 156;
/** Keeps a very long picture, such as a screenshot of a whole page, from shrinking to a line. */
const SHORTEST_SIDE = 36;
const LARGEST = { width: LONGEST_SIDE, height: SHORTEST_SIDE };

/**
 * Turns a ratio into pixels from 36 to 156. For a picture twice as wide as high, side(2) gives 156
 * and side(0.5) gives 78, while a ratio of 0.1 would give 15.6 and is raised to 36.
 */
const side = (share: number) => Math.max(LONGEST_SIDE * Math.min(share, 1), SHORTEST_SIDE);

interface Props {
  message: DmMessage;
  isOwn: boolean;
}

export function DmMessageImage({ message, isOwn }: Props) {
  const { content, status } = message;
  const { shape, onLoad } = usePictureShape(content, LARGEST, aspectRatioIn(content) ?? 1);
  const button = useRef<HTMLButtonElement>(null);
  const isThere = !isSizeOnly(content);

  function open() {
    // Null if the button holds no img element at this moment.
    const tile = button.current!.querySelector("img");
    void openFullscreenImage({ source: content, isOwn, tile, position: "1/1" });
  }

  return (
    <button
      ref={button}
      type="button"
      className={styles.picture}
      aria-label="查看图片"
      style={{ width: side(shape), height: side(1 / shape) }}
      disabled={!isThere}
      onClick={open}
    >
      {isThere && <Thumbnail url={content} isOwn={isOwn} onLoad={onLoad} />}
      {status === "sending" && (
        <span className={styles.sending}>
          <Spinner size={28} label="发送中" />
        </span>
      )}
    </button>
  );
}

interface ThumbnailProps {
  url: string;
  isOwn: boolean;
  onLoad: (size: { width: number; height: number }) => void;
}

function Thumbnail({ url, isOwn, onLoad }: ThumbnailProps) {
  // A picture that is being sent keeps showing its local copy after the upload, so that it doesn't flicker.
  const [source] = useState(url);

  // The first render finds both equal and loads nothing. When the message gets another address,
  // that one is only loaded ahead, and the full-screen viewer opens it because it reads content.
  useEffect(() => {
    if (source !== url) void precacheImages([url], LARGEST);
  }, [source, url]);

  return (
    <UniversalImage
      source={source}
      shown={LARGEST}
      isOwn={isOwn}
      fade={false}
      placeholder={<span />}
      onLoad={onLoad}
    />
  );
}
