import styles from "./Tabs.module.css";

interface Props {
  /** What they are, for screen readers. */
  label?: string;
  titles: readonly string[];
  index: number;
  /** Also for a tap on the one that is on show. */
  onSelect: (index: number) => void;
  className?: string | undefined;
}

/** The names of pages that lie side by side. */
export const Tabs = ({ label, titles, index, onSelect, className = "" }: Props) => (
  <nav className={`${styles.tabs} ${className}`} aria-label={label}>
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
