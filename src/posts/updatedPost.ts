import { playbackUrl, type Post } from "./Post";

/** Takes a newer version of a post, but keeps the words, media and author that it lacks. */
export function updatedPost(former: Post, newer: Post): Post {
  const hasMedia = playbackUrl(newer) !== "" || newer.imageUrls.length > 0;
  return {
    ...newer,
    ...(hasMedia ? undefined : mediaOf(former)),
    userId: newer.userId || former.userId,
    title: newer.title || former.title,
    description: newer.description || former.description,
    author: {
      ...newer.author,
      id: newer.author.id || former.author.id,
      name: newer.author.name || former.author.name,
      avatarUrl: newer.author.avatarUrl || former.author.avatarUrl,
    },
    isReview: newer.isReview ?? former.isReview,
  };
}

function mediaOf(post: Post): Partial<Post> {
  const { contentType, isLongArticle, coverUrl, homeVideoCoverUrl, imageUrls, itemUrls } = post;
  const { videoHlsUrl, videoHisUrl, newVideoUrl, videoUrl } = post;
  const pictures = { contentType, isLongArticle, coverUrl, homeVideoCoverUrl, imageUrls, itemUrls };
  return { ...pictures, videoHlsUrl, videoHisUrl, newVideoUrl, videoUrl };
}
