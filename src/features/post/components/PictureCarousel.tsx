/*
 * Shows several pictures in a strip whose box takes its shape from the first one, and opens the
 * tapped picture in the viewer.
 */
import { PictureStrip } from "../../../media/PictureStrip";
import { partOfScreen } from "../../../media/ShownSize";
import { usePictureShape } from "../../../media/usePictureShape";
import { type OnPost, usePictures } from "../usePictures";
import { PictureButton } from "./PictureButton";
import styles from "./PictureCarousel.module.css";

interface Props extends OnPost {
  urls: readonly string[];
}

export function PictureCarousel({ urls, ...onPost }: Props) {
  // `urls` must not be empty. Only the first picture's load reports a shape, so later ones cannot
  // resize the box; `contain` fits them into it.
  const { shape, onLoad } = usePictureShape(urls[0]!, partOfScreen(1));
  const { box, open } = usePictures(onPost, urls);

  return (
    <div ref={box} className={styles.media} style={{ aspectRatio: shape }}>
      <PictureStrip urls={urls}>
        {(url, index, { onTurn }) => (
          <PictureButton
            key={url}
            url={url}
            shown={partOfScreen(1)}
            alt={`${index + 1}/${urls.length}`}
            fit="contain"
            loading={index > 0 ? "lazy" : "eager"}
            onLoad={index === 0 ? onLoad : undefined}
            onOpen={() => open(index, onTurn)}
          />
        )}
      </PictureStrip>
    </div>
  );
}
