import { type UIEvent, useState } from "react";
import { imageAddress } from "../../../media/imageAddress";
import { defaultCache } from "../../../media/imageCaches";
import { coverOf, type Post } from "../../../posts/Post";
import { PictureButton } from "./PictureButton";
import styles from "./WaterfallDetailMedia.module.css";

/** Until the first picture has come, its place has this shape. */
const USUAL_SHAPE = 0.75;

/** The post's pictures, side by side. The first one gives all of them their place. */
export function WaterfallDetailMedia({ item }: { item: Post }) {
  const urls = item.imageUrls.length > 0 ? item.imageUrls : [coverOf(item)];
  const [shape, setShape] = useState(() => shapeInMemory(urls[0]!) ?? USUAL_SHAPE);
  const [current, setCurrent] = useState(0);

  function follow({ currentTarget }: UIEvent) {
    setCurrent(Math.round(currentTarget.scrollLeft / currentTarget.clientWidth));
  }

  return (
    <div className={styles.media} style={{ aspectRatio: shape }}>
      <div className={styles.pager} onScroll={follow}>
        {urls.map((url, index) => (
          <PictureButton
            key={index}
            url={url}
            alt={urls.length > 1 ? `${index + 1}/${urls.length}` : ""}
            loading={index > 0 ? "lazy" : "eager"}
            onLoad={({ width, height }) => index === 0 && setShape(width / height)}
          />
        ))}
      </div>
      {urls.length > 1 && (
        <div className={styles.marks} aria-hidden>
          {urls.map((_, index) => (
            <span key={index} data-current={index === current} />
          ))}
        </div>
      )}
    </div>
  );
}

/** The browser still has a picture that the card below shows. */
function shapeInMemory(url: string): number | undefined {
  const image = new Image();
  image.src = imageAddress(url, defaultCache) ?? "";
  return image.complete && image.naturalWidth
    ? image.naturalWidth / image.naturalHeight
    : undefined;
}
