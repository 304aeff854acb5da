import { storedMedia } from "../media/storedMedia";
import { playbackUrl, type Post } from "./Post";

/** Where a player gets the post's video; empty if it has none. */
export function addressOf(post: Post): string {
  return storedMedia.smartOptimizeVideoUrl(storedMedia.normalizePlaybackUrl(playbackUrl(post)));
}
