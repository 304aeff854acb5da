import { Tag } from "./Tag";
import styles from "./Tags.module.css";

/** Words that people chose themselves: some write whole sentences into one. */
export const Tags = ({ tags, color }: { tags: readonly string[]; color?: string }) =>
  tags.length > 0 && (
    <p className={styles.tags}>
      {tags.map((tag) => (
        <Tag key={tag} color={color}>
          {tag}
        </Tag>
      ))}
    </p>
  );
