/*
 * Turns posts into reply records, in the order given. The hidden ids and tag names are the same
 * for the whole list and are fetched once, while deeds, comments and people are looked up for each
 * post. The inner functions share the visitor with the loop, so the marks for likes and follows
 * are that visitor's own, and all false without one.
 */
import type { Backend } from "../Backend";
import type { Account } from "../people/Accounts";
import { personRecord } from "../people/personRecord";
import type { Comment } from "./Comment";
import type { DeedKind } from "./LikesAndViews";
import type { Post } from "./Post";

export function postRecords(backend: Backend, posts: readonly Post[], visitor?: Account) {
  const { accounts, clock, comments, community, likesAndViews, relations } = backend;
  const hiddenIds = community.hiddenFrom(visitor);
  // Post records hold only tag ids, so this map spares a search through the tags for each of them.
  const tagNames = new Map(backend.posts.tags().map(({ id, name }) => [id, name]));

  return posts.map((post) => {
    // One look-up answers all three marks below. The empty set makes them false for guests.
    const done = visitor ? likesAndViews.of(visitor.id, post.id) : new Set<DeedKind>();
    const comment = comments.mostLiked(post.id, hiddenIds);
    // `second_diff` is the post's age in whole seconds: 2500 ms gives 2. A post dated ahead of the
    // clock gives 0, not a negative age.
    return {
      ...contentOf(post),
      ...countsOf(post),
      comment_count: comments.countUnder(post, hiddenIds),
      tags: post.tagIds.map((id) => ({ tag_id: id, name: tagNames.get(id) })),
      user_info: personWithFollow(post.authorId),
      comment_info: comment && highlightOf(comment),
      is_liked: done.has("LIKE"),
      is_favorited: done.has("FAVORITE"),
      is_shared: done.has("SHARE"),
      second_diff: Math.max(0, Math.floor((clock() - post.createdAt) / 1000)),
    };
  });

  function highlightOf({ id, authorId, content, likeCount }: Comment) {
    return {
      comment_id: id,
      content,
      like_count: likeCount,
      is_liked: visitor !== undefined && comments.isLiked(visitor.id, id),
      user_info: personWithFollow(authorId),
    };
  }

  function personWithFollow(id: string) {
    const person = accounts.get(id);
    // An id without an account gives no `user_info`, but the post or comment is still sent.
    if (!person) return undefined;
    const followed_status = visitor !== undefined && relations.isFollowing(visitor.id, id);
    return { ...personRecord(person), followed_status };
  }
}

function contentOf(post: Post) {
  const createdAt = new Date(post.createdAt).toISOString();
  // Decides the shape of `video_url`: these two kinds send one address, or "" if they have none,
  // and the others send their whole list.
  const isVideo = post.contentType === "VIDEO" || post.contentType === "DRAMA";
  return {
    post_id: post.id,
    user_id: post.authorId,
    title: post.title,
    description: post.description,
    content_type: post.contentType,
    cover_url: post.coverUrl,
    video_url: isVideo ? (post.mediaUrls[0] ?? "") : post.mediaUrls,
    home_video_url: post.homeCoverUrl,
    video_hls_url: post.hlsUrl,
    type: post.scope,
    adcode: post.adcode,
    user_ip_address: post.region,
    is_ai: post.isAi,
    ai_prompt_summary: post.aiPromptSummary ?? {},
    is_template: post.isTemplate,
    // With 0, the app doesn't offer to make a similar video (做同款).
    is_action: Number(Object.keys(post.aiPromptSummary ?? {}).length > 0),
    is_review: post.review,
    created_at: createdAt,
    published_at: createdAt,
  };
}

function countsOf({ counts }: Post) {
  return {
    like_count: counts.likes,
    favorite_count: counts.favorites,
    share_count: counts.shares,
    view_count: counts.views,
  };
}
