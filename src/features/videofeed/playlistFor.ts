import type { DramaVisit } from "../../posts/openPost";
import { ListPlaylist } from "./playlists/ListPlaylist";
import { RelatedPlaylist } from "./playlists/RelatedPlaylist";
import { SinglePlaylist } from "./playlists/SinglePlaylist";
import type { Playlist } from "./Playlist";

export function playlistFor({ post, sequel }: DramaVisit): Playlist {
  if (!sequel) return new SinglePlaylist(post);
  if (sequel.kind === "related") return new RelatedPlaylist(post);
  return new ListPlaylist(post, sequel);
}
