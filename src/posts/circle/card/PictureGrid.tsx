/*
 * Lays out a post's first pictures as buttons and reports which one was tapped. The number of
 * tiles decides the layout, and only a lone picture passes its load event on, since its measured
 * shape sets the height of the grid.
 */
import { type CSSProperties, useRef } from "react";
import { PlainImage } from "../../../media/PlainImage";
import { usePictureShape } from "../../../media/usePictureShape";
import { Icon } from "../../../ui/Icon";
import styles from "./PictureGrid.module.css";

/**
 * The last of these tiles also tells how many pictures are left out.
 */
const MOST = 3;
/** A still taller picture is cut. */
const TALLEST = 0.5;

/** Gives the small picture on the card, for those that have one there. */
export type TileAt = (index: number) => HTMLImageElement | null | undefined;

interface Props {
  urls: readonly string[];
  onOpen: (index: number, tileAt: TileAt) => void;
}

/** A post's pictures: one in its own shape, several as squares. */
export function PictureGrid({ urls, onOpen }: Props) {
  const grid = useRef<HTMLDivElement>(null);
  // Called before the early return below, because React needs the same hooks in the same order on
  // each render.
  const { shape, onLoad } = usePictureShape(urls[0] ?? "", 1);
  const shown = urls.slice(0, MOST);
  if (shown.length === 0) return null;

  const isAlone = shown.length === 1;
  // A lone picture of shape 0.3 is drawn at 0.5, so it gets at most twice as high as wide. Several
  // share the width equally.
  const layout: CSSProperties = isAlone
    ? { width: "60%", aspectRatio: Math.max(shape, TALLEST) }
    : { gridTemplateColumns: `repeat(${shown.length}, 1fr)` };
  // Looks the tile up at the time of the call, so it gives undefined once the grid is gone.
  // Wrapping the buttons in another element would break the lookup by index.
  const tileAt: TileAt = (index) => grid.current?.children[index]?.querySelector("img");

  // For seven pictures the third tile is labelled 3/7 and marked "+4".
  return (
    <div ref={grid} className={styles.grid} style={layout}>
      {shown.map((url, index) => (
        <button
          key={url}
          type="button"
          aria-label={`查看大图 ${index + 1}/${urls.length}`}
          data-square={!isAlone}
          data-more={
            index === MOST - 1 && urls.length > MOST ? `+${urls.length - MOST}` : undefined
          }
          onClick={() => onOpen(index, tileAt)}
        >
          <PlainImage
            url={url}
            fallback={<Icon name="picture" size={32} />}
            onLoad={isAlone ? onLoad : undefined}
          />
        </button>
      ))}
    </div>
  );
}
