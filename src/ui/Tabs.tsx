import { useLayoutEffect, useRef } from "react";
import styles from "./Tabs.module.css";

interface Props {
  /** The name of the tab bar for screen readers. */
  label?: string;
  titles: readonly string[];
  index: number;
  /** Also called for a tap on the current tab. */
  onSelect: (index: number) => void;
  className?: string | undefined;
}

export function Tabs({ label, titles, index, onSelect, className = "" }: Props) {
  const strip = useRef<HTMLElement>(null);
  useLayoutEffect(() => showTab(strip.current!, index), [index]);
  return (
    <nav ref={strip} className={`${styles.tabs} ${className}`} aria-label={label}>
      {titles.map((title, at) => (
        <button
          key={title}
          type="button"
          aria-current={at === index || undefined}
          onClick={() => onSelect(at)}
        >
          {title}
        </button>
      ))}
    </nav>
  );
}

/** `scrollIntoView` isn't used, since it might scroll the page, too. */
function showTab(strip: HTMLElement, index: number): void {
  const tab = strip.children[index]?.getBoundingClientRect();
  const { left, width } = strip.getBoundingClientRect();
  if (tab) strip.scrollLeft += tab.left + tab.width / 2 - left - width / 2;
}
