import { useLayoutEffect, useRef } from "react";
import styles from "./Still.module.css";

/** A picture at which a video stopped, over the whole of its place. */
export function Still({ picture }: { picture: HTMLCanvasElement }) {
  const { width, height } = picture;
  // A copy, as several places may show it.
  const copy = useRef<HTMLCanvasElement>(null);
  useLayoutEffect(() => copy.current!.getContext("2d")?.drawImage(picture, 0, 0), [picture]);
  return <canvas ref={copy} className={styles.still} width={width} height={height} />;
}
