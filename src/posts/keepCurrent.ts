import { bestEffort } from "../kernel/bestEffort";
import type { PagedList } from "../kernel/PagedList";
import { changedPosts } from "./changedPosts";
import { type MarkedPost, markedPosts } from "./marks/interactions";
import { lostPeople } from "./people/lostPeople";
import { lostPosts } from "./lostPosts";
import type { Post } from "./Post";
import { getPostById } from "./calls/postById";

interface UpdatedList {
  readonly posts: PagedList<Post>;
  removeWhere(isGone: (post: Post) => boolean): void;
}

export function keepCurrent(lists: () => readonly UpdatedList[]): () => void {
  function removeWhere(isGone: (post: Post) => boolean) {
    for (const list of lists()) list.removeWhere(isGone);
  }

  async function renew(postId: string) {
    const isThere = ({ posts }: UpdatedList) => posts.items.some(({ id }) => id === postId);
    if (!lists().some(isThere)) return;
    const post = await getPostById(postId);
    for (const { posts } of lists()) posts.update(postId, () => post);
  }

  function losePerson(personId: string) {
    removeWhere(({ userId }) => userId === personId);
    const isQuoted = ({ highlightedComment }: Post) => highlightedComment?.author.id === personId;
    const quoting = lists().flatMap(({ posts }) => posts.items.filter(isQuoted));
    for (const id of new Set(quoting.map((post) => post.id))) bestEffort(renew(id));
  }

  /** A post may have newer counts on its own page, where it was marked, than in the lists. */
  function takeCounts({ post }: MarkedPost) {
    const { isLiked, likes, isFavorited, favorites } = post;
    const counts = { isLiked, likes, isFavorited, favorites };
    for (const { posts } of lists()) posts.update(post.id, (listed) => ({ ...listed, ...counts }));
  }

  const endings = [
    markedPosts.listen(takeCounts),
    lostPosts.listen((postId) => removeWhere(({ id }) => id === postId)),
    lostPeople.listen(losePerson),
    changedPosts.listen((postId) => bestEffort(renew(postId))),
  ];
  return () => endings.forEach((end) => end());
}
