import { type ReactNode, useState } from "react";
import styles from "./PictureStrip.module.css";

/** More marks would run out of the picture. */
const MOST_MARKS = 12;

/** What a gallery needs to open out of the strip, and to leave it where one stopped looking. */
export interface StripHold {
  readonly tileAt: (index: number) => HTMLImageElement | null | undefined;
  readonly onTurn: (index: number) => void;
}

interface Props {
  urls: readonly string[];
  /** A button that fills its place. */
  children: (url: string, index: number, strip: StripHold) => ReactNode;
}

/** Pictures side by side in one place, which a finger turns. */
export function PictureStrip({ urls, children }: Props) {
  const [pager, setPager] = useState<HTMLDivElement | null>(null);
  const [current, setCurrent] = useState(0);

  function follow() {
    const { scrollLeft, clientWidth } = pager!;
    setCurrent(Math.round(scrollLeft / clientWidth));
  }

  const hold: StripHold = {
    tileAt: (index) => pager?.children[index]?.querySelector("img"),
    onTurn(index) {
      const { clientWidth } = pager!;
      pager!.scrollTo({ left: index * clientWidth, behavior: "instant" });
    },
  };

  return (
    <>
      <div ref={setPager} className={styles.pager} onScroll={follow}>
        {urls.map((url, index) => children(url, index, hold))}
      </div>
      {urls.length > 1 && (
        <div className={styles.marks} aria-hidden>
          {urls.length > MOST_MARKS
            ? `${current + 1}/${urls.length}`
            : urls.map((url, index) => <span key={url} data-current={index === current} />)}
        </div>
      )}
    </>
  );
}
