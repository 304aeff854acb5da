import { useLayoutEffect, useRef } from "react";
import styles from "./Still.module.css";

/** Shows the picture at which a video stopped, filling its parent. */
export function Still({ picture }: { picture: HTMLCanvasElement }) {
  const { width, height } = picture;
  // Draws a copy of the picture, since several views may show it.
  const copy = useRef<HTMLCanvasElement>(null);
  useLayoutEffect(() => copy.current!.getContext("2d")?.drawImage(picture, 0, 0), [picture]);
  return <canvas ref={copy} className={styles.still} width={width} height={height} />;
}
