/*
 * Splits an article's text into paragraphs and pictures and draws them in order, with each picture
 * opening in a viewer over all of the article's pictures.
 */
import { readArticle } from "../../../posts/article";
import { type OnPost, usePictures } from "../usePictures";
import styles from "./ArticleText.module.css";
import { WholePicture } from "./WholePicture";

const USUAL_SHAPE = 4 / 3;

export function ArticleText({ text, ...onPost }: OnPost & { text: string }) {
  const { parts, imageUrls } = readArticle(text);
  const { box, open } = usePictures(onPost, imageUrls);
  return (
    <div ref={box} className={styles.article}>
      {parts.map(({ kind, value }, index) =>
        kind === "text" ? (
          <p key={index}>{value}</p>
        ) : (
          <WholePicture
            key={index}
            url={value}
            loading="lazy"
            usualShape={USUAL_SHAPE}
            onOpen={() => open(imageUrls.indexOf(value))}
          />
        ),
      )}
    </div>
  );
}
