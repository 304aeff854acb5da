/*
 * Chooses the playlist that follows an opened video: the post alone without a sequel, related
 * videos, or else the list that the sequel describes.
 */
import type { VideoFeedVisit } from "../../posts/openPost";
import { ListPlaylist } from "./playlists/ListPlaylist";
import { RelatedPlaylist } from "./playlists/RelatedPlaylist";
import { SinglePlaylist } from "./playlists/SinglePlaylist";
import type { Playlist } from "./Playlist";

export function playlistFor({ post, sequel }: VideoFeedVisit): Playlist {
  if (!sequel) return new SinglePlaylist(post);
  if (sequel.kind === "related") return new RelatedPlaylist(post);
  return new ListPlaylist(post, sequel);
}
