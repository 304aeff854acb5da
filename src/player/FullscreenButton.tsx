/*
 * Shows a button that switches the element in `box` to full screen and back. `useFullscreen` holds
 * the state, which decides both the icon and the label for screen readers.
 */
import type { RefObject } from "react";
import enlarge from "./assets/enlarge.svg";
import shrink from "./assets/shrink.svg";
import styles from "./FullscreenButton.module.css";
import { useFullscreen } from "./useFullscreen";

export function FullscreenButton({ box }: { box: RefObject<HTMLElement | null> }) {
  const { isFullscreen, toggle } = useFullscreen(box);
  return (
    <button
      type="button"
      className={styles.button}
      aria-label={isFullscreen ? "退出全屏" : "全屏"}
      onClick={toggle}
    >
      <img src={isFullscreen ? shrink : enlarge} alt="" />
    </button>
  );
}
