/*
 * Merges two versions of a post field by field, except that pictures and videos come from one of
 * them as a set.
 */
import { withAuthor } from "./people/withAuthor";
import { playbackUrl, type Post } from "./Post";

/** Takes a newer version of a post, but keeps the words, media and author that it lacks. */
export function updatedPost(former: Post, newer: Post): Post {
  // One picture or a playable address is enough to keep the newer set, so new pictures don't end
  // up beside a former video.
  const hasMedia = playbackUrl(newer) !== "" || newer.imageUrls.length > 0;
  return {
    ...withAuthor(newer, former.author),
    ...(hasMedia ? undefined : mediaOf(former)),
    title: newer.title || former.title,
    description: newer.description || former.description,
    coverUrl: newer.coverUrl || former.coverUrl,
    homeVideoCoverUrl: newer.homeVideoCoverUrl || former.homeVideoCoverUrl,
    isReview: newer.isReview ?? former.isReview,
  };
}

function mediaOf(post: Post): Partial<Post> {
  const { contentType, isLongArticle, imageUrls, itemUrls } = post;
  const { videoHlsUrl, videoHisUrl, newVideoUrl, videoUrl } = post;
  const videos = { videoHlsUrl, videoHisUrl, newVideoUrl, videoUrl };
  return { contentType, isLongArticle, imageUrls, itemUrls, ...videos };
}
