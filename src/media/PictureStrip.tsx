import { type ReactNode, useState } from "react";
import styles from "./PictureStrip.module.css";

/** With more pictures, a text such as "3/20" replaces the dots. */
const MOST_MARKS = 12;

/** For a fullscreen gallery. `onTurn` makes the strip scroll along. */
export interface StripControl {
  readonly tileAt: (index: number) => HTMLImageElement | null | undefined;
  readonly onTurn: (index: number) => void;
}

interface Props {
  urls: readonly string[];
  /** Renders one picture, as a button that is as wide as the strip. */
  children: (url: string, index: number, strip: StripControl) => ReactNode;
}

export function PictureStrip({ urls, children }: Props) {
  const [pager, setPager] = useState<HTMLDivElement | null>(null);
  const [current, setCurrent] = useState(0);

  function follow() {
    const { scrollLeft, clientWidth } = pager!;
    setCurrent(Math.round(scrollLeft / clientWidth));
  }

  const control: StripControl = {
    tileAt: (index) => pager?.children[index]?.querySelector("img"),
    onTurn(index) {
      const { clientWidth } = pager!;
      pager!.scrollTo({ left: index * clientWidth, behavior: "instant" });
    },
  };

  return (
    <>
      <div ref={setPager} className={styles.pager} onScroll={follow}>
        {urls.map((url, index) => children(url, index, control))}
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
