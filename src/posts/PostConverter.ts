/*
 * Turns a post into the flat item that a waterfall card shows, filling gaps in the author, cover
 * and dates with defaults so that the card needs no checks of its own.
 */
import { formatMonthAndDay } from "../ui/format/formatDateTime";
import { placeholderCover } from "./placeholderCover";
import type { Post } from "./Post";
import type { WaterfallItem } from "./WaterfallItem";

const CARD_ASPECT_RATIO = 0.6;

export const PostConverter = {
  convertToWaterfallItem({ author, ...post }: Post): WaterfallItem {
    return {
      ...post,
      contentType: post.contentType === "VIDEO" ? "video" : "image",
      imageUrl: coverOf(post),
      aspectRatio: CARD_ASPECT_RATIO,
      author: author?.name ?? "",
      avatar: author?.avatarUrl ?? "",
      isFollowed: author?.isFollowed ?? false,
      date: dateText(post.publishedAt),
      publishedAt: post.publishedAt ?? post.createdAt,
    };
  },
};

function coverOf({ id, coverUrl, homeVideoCoverUrl, imageUrls }: Omit<Post, "author">): string {
  // `||` rather than `??`, so an empty address also falls through to the next source; an empty
  // `imageUrls` gives undefined and so leads to the placeholder.
  return coverUrl || homeVideoCoverUrl || imageUrls[0] || placeholderCover(id);
}

function dateText(time: Date | undefined): string {
  if (!time) return "刚刚";
  const isToday = time.toDateString() === new Date().toDateString();
  return isToday ? `今天 ${time.toTimeString().slice(0, 5)}` : formatMonthAndDay(time);
}
