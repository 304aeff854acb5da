import { Tag, Tags } from "../../../ui/Tag";
import styles from "./Cast.module.css";
import type { MarketCharacter } from "./readPreview";

/**
 * The index is the key because names can repeat: readPreview gives the same fallback name to each
 * nameless character.
 */
export const Cast = ({ characters }: { characters: readonly MarketCharacter[] }) => (
  <section>
    <h2>人物介绍</h2>
    {characters.map(({ name, role, description, tags }, index) => (
      <article key={index} className={styles.character}>
        <span className={styles.initial} aria-hidden>
          {name.slice(0, 1)}
        </span>
        <div>
          <h3>
            {name}
            {role && <Tag>{role}</Tag>}
          </h3>
          {description && <p>{description}</p>}
          <Tags tags={tags} color="var(--link)" />
        </div>
      </article>
    ))}
  </section>
);
