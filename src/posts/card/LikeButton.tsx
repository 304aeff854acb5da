/*
 * Connects the like button's view to the shared `likes` store. As an observer it redraws when the
 * store changes, so a tap only has to call `toggleLikePost`.
 */
import { observer } from "mobx-react-lite";
import type { CardPlace } from "../../services/analytics/PostCardAnalytics";
import { likes, toggleLikePost } from "../marks/interactions";
import type { Post } from "../Post";
import { tellFailure } from "../tellFailure";
import { LikeView } from "./LikeView";

interface Props {
  item: Post;
  place: CardPlace | undefined;
}

export const LikeButton = observer(({ item, place }: Props) => {
  // Failures are handled here because `onTap` discards the promise.
  async function toggle() {
    try {
      // Passes on just the tag; without a place, both fields are undefined.
      await toggleLikePost(item, { tagId: place?.tagId, tagName: place?.tagName });
    } catch (error) {
      tellFailure(error, "操作失败，请检查网络");
    }
  }

  return (
    <LikeView
      count={likes.count(item.id, item.isLiked, item.likes)}
      isLiked={likes.isOn(item.id)}
      onTap={() => void toggle()}
    />
  );
});
