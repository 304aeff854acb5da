/*
 * Lays pictures out in a grid of buttons that open the viewer at the tapped picture.
 */
import { partOfScreen } from "../../../media/ShownSize";
import { type OnPost, usePictures } from "../usePictures";
import { PictureButton } from "./PictureButton";
import styles from "./PictureGrid.module.css";

interface Props extends OnPost {
  urls: readonly string[];
}

export function PictureGrid({ urls, ...onPost }: Props) {
  const { box, open } = usePictures(onPost, urls);
  // Four pictures make two full rows of two; five make a row of three and one of two.
  const columns = urls.length === 2 || urls.length === 4 ? 2 : 3;
  return (
    <div
      ref={box}
      className={styles.grid}
      style={{ gridTemplateColumns: `repeat(${columns}, 1fr)` }}
    >
      {urls.map((url, index) => (
        <PictureButton
          key={url}
          url={url}
          shown={partOfScreen(1 / columns, 1)}
          alt={`${index + 1}/${urls.length}`}
          onOpen={() => open(index)}
        />
      ))}
    </div>
  );
}
