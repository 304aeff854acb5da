/*
 * Draws one button per topic, marks the one whose id equals that of `selected`, and hands a tapped
 * tag to `onTap`. It keeps no selection itself, so the mark moves only when the caller passes
 * another `selected`.
 */
import type { PostTag } from "../../../posts/PostTag";
import { useCentred } from "../../../ui/useCentred";
import styles from "./DiscoverTopicTagsBar.module.css";

interface Props {
  tags: readonly PostTag[];
  selected: PostTag;
  isHidden: boolean;
  onTap: (tag: PostTag) => void;
}

export function DiscoverTopicTagsBar({ tags, selected, isHidden, onTap }: Props) {
  // This is -1 if `selected` is not among `tags`, and then no chip is marked.
  const selectedIndex = tags.findIndex(({ id }) => id === selected.id);
  const bar = useCentred(selectedIndex);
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
