import { type UIEvent, useState } from "react";
import { usePictureShape } from "../../../media/usePictureShape";
import { type OnPost, usePictures } from "../usePictures";
import { PictureButton } from "./PictureButton";
import styles from "./PictureCarousel.module.css";

interface Props extends OnPost {
  urls: readonly string[];
}

/** Pictures side by side. The first one gives all of them their place. */
export function PictureCarousel({ urls, ...onPost }: Props) {
  const { shape, onLoad } = usePictureShape(urls[0]!);
  const { box, open } = usePictures(onPost, urls);
  const [current, setCurrent] = useState(0);

  function follow({ currentTarget }: UIEvent) {
    setCurrent(Math.round(currentTarget.scrollLeft / currentTarget.clientWidth));
  }

  function turnTo(index: number) {
    const pager = box.current!;
    pager.scrollTo({ left: index * pager.clientWidth, behavior: "instant" });
  }

  return (
    <div className={styles.media} style={{ aspectRatio: shape }}>
      <div ref={box} className={styles.pager} onScroll={follow}>
        {urls.map((url, index) => (
          <PictureButton
            key={url}
            url={url}
            alt={`${index + 1}/${urls.length}`}
            fit="contain"
            loading={index > 0 ? "lazy" : "eager"}
            {...(index === 0 && { onLoad })}
            onOpen={() => open(index, turnTo)}
          />
        ))}
      </div>
      <div className={styles.marks} aria-hidden>
        {urls.map((url, index) => (
          <span key={url} data-current={index === current} />
        ))}
      </div>
    </div>
  );
}
