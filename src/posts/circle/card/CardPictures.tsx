/*
 * Shows up to three pictures of a post, a single one in its own shape and several in equal
 * columns. A tap reports the picture's index together with a function that finds the thumbnail for
 * an index, so the opened view can look up other tiles too.
 */
import { type CSSProperties, useRef } from "react";
import { PlainImage } from "../../../media/PlainImage";
import { partOfScreen } from "../../../media/ShownSize";
import { usePictureShape } from "../../../media/usePictureShape";
import { Icon } from "../../../ui/Icon";
import styles from "./CardPictures.module.css";

const MOST = 3;
/** The smallest width of a single picture relative to its height. Taller pictures are cropped. */
const TALLEST = 0.5;

/** Finds the thumbnail of a picture. Only the first pictures of a post have one on the card. */
export type TileAt = (index: number) => HTMLImageElement | null | undefined;

interface Props {
  urls: readonly string[];
  /**
   * The tiles are cut from the start of `urls`, so the index holds for the whole list as well.
   */
  onOpen: (index: number, tileAt: TileAt) => void;
}

export function CardPictures({ urls, onOpen }: Props) {
  const grid = useRef<HTMLDivElement>(null);
  const tiles = urls.slice(0, MOST);
  const isAlone = tiles.length === 1;
  // Has to match the widths in `layout`: 60% for a single picture, or a third of the width for
  // each of three.
  const shown = isAlone ? partOfScreen(0.6) : partOfScreen(1 / tiles.length, 1);
  // As a hook it has to run on every render, so it stands before the return for a post without
  // pictures.
  const { shape, onLoad } = usePictureShape(urls[0] ?? "", shown, 1);
  if (tiles.length === 0) return null;

  // A shape of 0.4 is raised to 0.5 and the picture cropped, while 1.5 stays as it is.
  const layout: CSSProperties = isAlone
    ? { width: "60%", aspectRatio: Math.max(shape, TALLEST) }
    : { gridTemplateColumns: `repeat(${tiles.length}, 1fr)` };
  // Relies on the buttons being the grid's direct children in the order of `urls`. An index past
  // the last tile gives undefined.
  const tileAt: TileAt = (index) => grid.current?.children[index]?.querySelector("img");

  // With five pictures the third tile carries "+2", with exactly three it carries nothing.
  return (
    <div ref={grid} className={styles.grid} style={layout}>
      {tiles.map((url, index) => (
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
            shown={shown}
            fallback={<Icon name="picture" size={32} />}
            onLoad={isAlone ? onLoad : undefined}
          />
        </button>
      ))}
    </div>
  );
}
