import { readArticle } from "../../../posts/article";
import { type OnPost, usePictures } from "../usePictures";
import styles from "./ArticleText.module.css";
import { WholePicture } from "./WholePicture";

/** Pictures among text are rather wide. */
const USUAL_SHAPE = 4 / 3;

/** A long text, with its pictures where their addresses stand. */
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
