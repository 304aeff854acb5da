import { useLayoutEffect, useRef } from "react";
import styles from "./Still.module.css";

export function Still({ picture }: { picture: HTMLCanvasElement }) {
  const { width, height } = picture;
  // Each view draws a copy of the picture, since a canvas can be in only one view.
  const copy = useRef<HTMLCanvasElement>(null);
  useLayoutEffect(() => copy.current!.getContext("2d")?.drawImage(picture, 0, 0), [picture]);
  return <canvas ref={copy} className={styles.still} width={width} height={height} />;
}
