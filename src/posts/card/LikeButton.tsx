import { observer } from "mobx-react-lite";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { formatWaterfallCardStatCount } from "../../ui/format/formatWaterfallCardStatCount";
import { likes, toggleLikePost } from "../interactions";
import type { Post } from "../Post";
import type { CardPlace } from "../../services/analytics/PostCardAnalytics";
import styles from "./WaterfallCard.module.css";

interface Props {
  item: Post;
  place: CardPlace | undefined;
}

export const LikeButton = observer(({ item, place }: Props) => {
  const isLiked = likes.isOn(item.id, item.isLiked);
  const count = formatWaterfallCardStatCount(likes.count(item.id, item.isLiked, item.likes));

  async function toggle() {
    try {
      await toggleLikePost(item, { tagId: place?.tagId, tagName: place?.tagName });
    } catch {
      CustomSnackBar.showCenterToast("操作失败，请检查网络");
    }
  }

  return (
    <button
      type="button"
      className={styles.like}
      aria-label={`赞 ${count}`}
      aria-pressed={isLiked}
      onClick={() => void toggle()}
    >
      {count}
    </button>
  );
});
