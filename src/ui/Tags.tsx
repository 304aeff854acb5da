import { Tag } from "./Tag";
import styles from "./Tags.module.css";

/** Tags that users have written themselves, so that some are whole sentences. */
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
