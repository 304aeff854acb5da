import { OssUrlHelper } from "../media/OssUrlHelper";
import { playbackUrl, type Post } from "./Post";

/** Where a player gets the post's video; empty if it has none. */
export function addressOf(post: Post): string {
  return OssUrlHelper.smartOptimizeVideoUrl(OssUrlHelper.normalizePlaybackUrl(playbackUrl(post)));
}
