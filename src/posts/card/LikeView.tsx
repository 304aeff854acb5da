/*
 * Shows a formatted like count as a toggle button. It keeps no state: the caller supplies the
 * count and `isLiked`, and without `onTap` a tap does nothing.
 */
import { formatCount } from "../../ui/format/formatCount";
import styles from "./WaterfallCard.module.css";

interface Props {
  count: number;
  isLiked?: boolean;
  onTap?: () => void;
}

export function LikeView({ count, isLiked = false, onTap }: Props) {
  const text = formatCount(count);
  return (
    <button
      type="button"
      className={styles.like}
      aria-label={`赞 ${text}`}
      aria-pressed={isLiked}
      onClick={onTap}
    >
      {text}
    </button>
  );
}
