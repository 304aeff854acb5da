import { session } from "../../api/Session";
import { openPost } from "../openPost";
import type { Post } from "../Post";
import type { CardPlace } from "../../services/analytics/PostCardAnalytics";
import type { FeedList } from "./FeedList";

/** So many posts of a list a guest may open. */
const FREE_POSTS = 5;

/** Opens a post from the list on show. */
export async function openCard(list: FeedList, place: CardPlace, post: Post): Promise<void> {
  const { posts, isMixed, isFree } = list;
  const index = posts.items.findIndex(({ id }) => id === post.id);
  if (!isFree && index >= FREE_POSTS && !(await session.login())) return;
  void openPost({
    post,
    place,
    sequel: isMixed ? { kind: "related" } : { kind: "list", list, startsHere: true },
  });
}
