import { storedMedia } from "../media/storedMedia";
import { playbackUrl, type Post } from "./Post";

/** Gives the address from which a player loads the post's video, or an empty text if the post has none. */
export function addressOf(post: Post): string {
  return storedMedia.smartOptimizeVideoUrl(storedMedia.normalizePlaybackUrl(playbackUrl(post)));
}
