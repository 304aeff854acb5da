import type { WaterfallItem } from "./WaterfallItem";

/** The server's own encoding plays best. Empty when the post has no video. */
export function playbackUrl({ newVideoUrl, videoUrl, videoHlsUrl }: WaterfallItem): string {
  return newVideoUrl ?? videoUrl ?? videoHlsUrl ?? "";
}

/** What the video feed needs to show a post at once, before it has asked the server. */
export function dramaArguments(item: WaterfallItem, heroTag: string) {
  const coverUrl = item.homeVideoCoverUrl ?? item.imageUrl;
  const videoUrl = playbackUrl(item);

  return {
    postId: item.id,
    heroTag,
    coverUrl,
    home_video_url: coverUrl,
    videoUrl,
    ...(videoUrl && videoUrl === item.videoHlsUrl && { video_hls_url: videoUrl }),
    title: item.title,
    author: item.author,
    avatar: item.avatar,
    description: item.description,
    userId: item.userId,
    likes: item.likes,
    favorites: item.favorites,
    comments: item.comments,
    isLiked: item.isLiked,
    isFavorited: item.isFavorited,
    isFollowed: item.isFollowed,
    isAction: item.isAction,
    isTemplate: item.isTemplate,
    is_ai: item.isAi,
    aiPromptSummary: item.aiPromptSummary,
    secondDiff: item.secondDiff,
    publishedAt: item.publishedAt?.toISOString() ?? null,
    createdAt: item.createdAt?.toISOString() ?? null,
    videoPosition: "deep_link",
  };
}
