import { useState } from "react";
import styles from "./ArticleText.module.css";
import { PictureButton } from "./PictureButton";

/** Until a picture has come, its place has this shape. */
const USUAL_SHAPE = 4 / 3;
const ADDRESS = /^https?:\/\/\S+$/;

/** A long text, with its pictures where their addresses stand. */
export function ArticleText({ text }: { text: string }) {
  const lines = text.split("\n").map((line) => line.trim());
  return (
    <div className={styles.article}>
      {lines.map((line, index) =>
        ADDRESS.test(line) ? <Figure key={index} url={line} /> : <p key={index}>{line}</p>,
      )}
    </div>
  );
}

function Figure({ url }: { url: string }) {
  const [shape, setShape] = useState(USUAL_SHAPE);
  return (
    <div className={styles.figure} style={{ aspectRatio: shape }}>
      <PictureButton
        url={url}
        loading="lazy"
        onLoad={({ width, height }) => setShape(width / height)}
      />
    </div>
  );
}
