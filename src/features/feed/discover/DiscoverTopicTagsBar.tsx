import { useEffect, useRef } from "react";
import type { PostTag } from "../../../posts/PostTag";
import styles from "./DiscoverTopicTagsBar.module.css";

interface Props {
  tags: readonly PostTag[];
  selected: PostTag;
  isHidden: boolean;
  onTap: (tag: PostTag) => void;
}

export function DiscoverTopicTagsBar({ tags, selected, isHidden, onTap }: Props) {
  const bar = useRef<HTMLElement>(null);
  const selectedIndex = tags.findIndex(({ id }) => id === selected.id);

  // Scrolls only the bar, while `scrollIntoView` could also scroll the elements around it.
  useEffect(() => {
    const { children, clientWidth } = bar.current!;
    const chip = children[selectedIndex];
    if (!(chip instanceof HTMLElement)) return;
    const left = chip.offsetLeft + (chip.offsetWidth - clientWidth) / 2;
    bar.current!.scrollTo({ left, behavior: "smooth" });
  }, [selectedIndex]);

  return (
    <nav ref={bar} className={styles.bar} data-hidden={isHidden} aria-label="话题">
      {tags.map((tag, index) => (
        <button
          key={tag.id}
          type="button"
          className={styles.chip}
          aria-current={index === selectedIndex || undefined}
          onClick={() => onTap(tag)}
        >
          {tag.name.includes("热门") && "🔥"}
          {tag.name}
        </button>
      ))}
    </nav>
  );
}
