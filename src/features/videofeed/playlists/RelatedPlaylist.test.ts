/*
 * Checks, with a mocked `getInfoList`, that the playlist holds each id once across several
 * answers.
 */
import { expect, test, vi } from "vitest";
import { getInfoList } from "../../../posts/calls/postById";
import type { Post } from "../../../posts/Post";
import { RelatedPlaylist } from "./RelatedPlaylist";

vi.mock("../../../posts/calls/postById", () => ({ getInfoList: vi.fn() }));

const video = (id: string) => ({ id, videoUrl: `https://a.test/${id}` }) as Post;

test("shows each video once, even if an answer repeats it", async () => {
  const playlist = new RelatedPlaylist(video("a"));
  // The first answer repeats "b" and the seed "a", which leaves "a", "b", "c". The second one adds
  // only "d".
  for (const answer of ["bbac", "cdbd"]) {
    vi.mocked(getInfoList).mockResolvedValueOnce([...answer].map(video));
    await playlist.loadMore(playlist.videos.at(-1)!);
  }
  expect(playlist.videos.map(({ id }) => id)).toEqual(["a", "b", "c", "d"]);
});
