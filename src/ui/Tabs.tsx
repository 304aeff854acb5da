import styles from "./Tabs.module.css";
import { useCentred } from "./useCentred";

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
  const strip = useCentred(index);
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
