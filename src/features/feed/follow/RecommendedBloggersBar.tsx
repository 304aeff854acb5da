/*
 * Draws "全部" and then one button per followed blogger, and keeps the chosen one centred through
 * `useCentred`. The choice belongs to the caller: a tap only reports an id, or undefined for "全部".
 */
import type { FollowUser } from "../../../api/peopleLists";
import { CustomAvatar } from "../../../media/CustomAvatar";
import { Icon } from "../../../ui/Icon";
import { useCentred } from "../../../ui/useCentred";
import styles from "./RecommendedBloggersBar.module.css";

interface Props {
  bloggers: readonly FollowUser[];
  /**
   * Undefined matches no blogger, so `findIndex` gives -1 and 1 + -1 = 0 centres "全部". The third
   * blogger has index 2 and is button 3. A button added in front of the people would need the same
   * shift.
   */
  selectedId: string | undefined;
  onSelect: (userId: string | undefined) => void;
}

/** Lets the person limit the feed to one of the people whom they follow. */
export function RecommendedBloggersBar({ bloggers, selectedId, onSelect }: Props) {
  // The first button, "全部", comes before the people.
  const strip = useCentred(1 + bloggers.findIndex(({ id }) => id === selectedId));
  return (
    <nav ref={strip} className={styles.strip} aria-label="关注的人">
      <button type="button" aria-pressed={!selectedId} onClick={() => onSelect(undefined)}>
        <span className={styles.ring}>
          <span className={styles.all}>
            <Icon name="grid" size={22} />
          </span>
        </span>
        <span className={styles.name}>全部</span>
      </button>
      {bloggers.map(({ id, name, avatarUrl }) => (
        <button
          key={id}
          type="button"
          aria-pressed={id === selectedId}
          onClick={() => onSelect(id)}
        >
          <span className={styles.ring}>
            <CustomAvatar url={avatarUrl} name={name} size={44} />
          </span>
          <span className={styles.name}>{name}</span>
        </button>
      ))}
    </nav>
  );
}
