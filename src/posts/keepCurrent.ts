/*
 * Connects lists of posts to four broadcasts. Marked posts are put straight into the lists,
 * changed posts are loaded again first, and lost posts or people are taken out. The returned
 * function ends all four subscriptions.
 */
import { bestEffort } from "../kernel/bestEffort";
import type { PagedList } from "../kernel/PagedList";
import { changedPosts } from "./changedPosts";
import { markedPosts } from "./marks/interactions";
import { lostPeople } from "./people/lostPeople";
import { lostPosts } from "./lostPosts";
import type { Post } from "./Post";
import { getPostById } from "./calls/postById";
import { updatedPost } from "./updatedPost";

interface UpdatedList {
  readonly posts: PagedList<Post>;
  removeWhere(isGone: (post: Post) => boolean): void;
}

/**
 * `lists` is called anew for each event, so the lists may come and go while this listens.
 */
export function keepCurrent(lists: () => readonly UpdatedList[]): () => void {
  function removeWhere(isGone: (post: Post) => boolean) {
    for (const list of lists()) list.removeWhere(isGone);
  }

  function put(post: Post) {
    for (const { posts } of lists()) posts.update(post.id, (former) => updatedPost(former, post));
  }

  async function renew(postId: string) {
    const isThere = ({ posts }: UpdatedList) => posts.items.some(({ id }) => id === postId);
    // A post that no list holds costs no request.
    if (!lists().some(isThere)) return;
    put(await getPostById(postId));
  }

  function losePerson(personId: string) {
    removeWhere(({ userId }) => userId === personId);
    // A post by someone else stays, but the comment it quotes must go, so the post is loaded
    // again.
    const isQuoted = ({ highlightedComment }: Post) => highlightedComment?.author.id === personId;
    const quoting = lists().flatMap(({ posts }) => posts.items.filter(isQuoted));
    // The `Set` makes one request for a post that stands in several lists.
    for (const id of new Set(quoting.map((post) => post.id))) bestEffort(renew(id));
  }

  const endings = [
    // The person may have marked the post on a page that had loaded it anew.
    markedPosts.listen(({ post }) => put(post)),
    lostPosts.listen((postId) => removeWhere(({ id }) => id === postId)),
    lostPeople.listen(losePerson),
    changedPosts.listen((postId) => bestEffort(renew(postId))),
  ];
  return () => endings.forEach((end) => end());
}
