/*
 * Lays out a card from ready-made parts, with no state of its own. `WaterfallCard` passes live
 * parts that respond to taps, while `drawCard` passes plain images and a fixed count, so both get
 * the same markup.
 */
import type { ReactNode, Ref } from "react";
import { UsernameText } from "../../ui/UsernameText";
import { isVideo } from "../Post";
import type { CardFace } from "./CardFace";
import { titleOf } from "./titleOf";
import styles from "./WaterfallCard.module.css";

interface Props {
  item: CardFace;
  cover: ReactNode;
  avatar: ReactNode;
  counts: ReactNode;
  /**
   * Any falsy value, such as the false from a condition, leaves the author's name without a time
   * below it.
   */
  time?: ReactNode;
  /** Set only while the person selects cards. */
  isSelected?: boolean | undefined;
  badge?: ReactNode;
  onOpen?: () => void;
  ref?: Ref<HTMLElement>;
}

/** Must have no hooks, since `drawView` also draws it without React. */
export function CardView(props: Props) {
  const { item, cover, avatar, counts, time, isSelected, badge, onOpen, ref } = props;
  const { author, isMadeByAi, isLongArticle } = item;
  const title = titleOf(item);
  // Gives the cover button a spoken name even when `titleOf` returns an empty string.
  const name = title || author.name;
  // Compares with undefined because false also means that cards are being selected, just not this
  // one. React writes the result as the text "true" or "false", so styles must test the
  // attribute's value, not its presence.
  const hasPlayMark = isVideo(item) && isSelected === undefined;

  return (
    <article ref={ref} className={styles.card} data-video={hasPlayMark}>
      <button
        type="button"
        className={styles.cover}
        aria-label={isVideo(item) ? `${name}，视频` : name}
        aria-pressed={isSelected}
        onClick={onOpen}
      >
        {cover}
      </button>
      {isLongArticle && <span className={styles.article}>长文</span>}
      {isMadeByAi && !isLongArticle && <span className={styles.generated}>AI生成</span>}
      {badge}
      {title && <p className={styles.title}>{title}</p>}
      <div className={styles.author}>
        {avatar}
        {time ? (
          <span>
            <UsernameText name={author.name} />
            {time}
          </span>
        ) : (
          <UsernameText name={author.name} />
        )}
        {counts}
      </div>
    </article>
  );
}
