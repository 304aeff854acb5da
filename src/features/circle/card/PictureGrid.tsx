/*
 * Shows up to three pictures of a post as buttons that open the full-screen viewer. A lone picture
 * gets a box in its own proportions, learned when it loads and remembered by useShape; several
 * share a row of equal columns.
 */
import type { CSSProperties, MouseEvent } from "react";
import { openFullscreenImage } from "../../../media/FullscreenImageViewer";
import { PlainImage } from "../../../media/PlainImage";
import { Icon } from "../../../ui/Icon";
import styles from "./PictureGrid.module.css";
import { useShape } from "./useShape";

const MOST = 3;
/** A still taller picture is cut. */
const TALLEST = 0.5;

interface Props {
  urls: readonly string[];
  /** Counts the tap before it does its deed. */
  onOpen: (opening: () => unknown) => void;
}

/** A post's pictures: one in its own shape, several as squares. */
export function PictureGrid({ urls, onOpen }: Props) {
  // Stands before the early return because hooks must run in the same order on each render. Until
  // the first picture's size is known, the shape is 1, a square.
  const [shape, learnShape] = useShape(urls[0] ?? "", 1);
  const shown = urls.slice(0, MOST);
  if (shown.length === 0) return null;
  const isAlone = shown.length === 1;

  function open({ currentTarget }: MouseEvent, url: string) {
    const tile = currentTarget.querySelector("img");
    // The viewer isn't opened here. Its opening is handed on as a function, which the owner runs
    // when it is ready.
    onOpen(() => openFullscreenImage({ source: url, tile }));
  }

  // The shape is width over height, so a small number means tall. A picture of 300 by 1000 has 0.3
  // and is held at 0.5, a box twice as high as wide. Two pictures give two equal columns.
  const layout: CSSProperties = isAlone
    ? { width: "60%", aspectRatio: Math.max(shape, TALLEST) }
    : { gridTemplateColumns: `repeat(${shown.length}, 1fr)` };
  // Labels count all pictures, not just those shown. With 5 urls the third tile is labelled 3/5
  // and carries +2; with exactly 3 there is no such mark.
  return (
    <div className={styles.grid} style={layout}>
      {shown.map((url, index) => (
        <button
          key={url}
          type="button"
          aria-label={`查看大图 ${index + 1}/${urls.length}`}
          data-square={!isAlone}
          data-more={
            index === MOST - 1 && urls.length > MOST ? `+${urls.length - MOST}` : undefined
          }
          onClick={(event) => open(event, url)}
        >
          <PlainImage
            url={url}
            fallback={<Icon name="picture" size={32} />}
            onLoad={isAlone ? learnShape : undefined}
          />
        </button>
      ))}
    </div>
  );
}
