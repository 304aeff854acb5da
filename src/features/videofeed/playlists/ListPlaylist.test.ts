/*
 * Runs `ListPlaylist` over a real `PagedList` whose pages come from arrays in memory, and compares
 * the ids of the playlist's videos. The tests cover the search for the next video, a list that
 * grows above the opened video, and a new beginning at the top of the list.
 */
import { expect, test } from "vitest";
import { Broadcast } from "../../../kernel/Broadcast";
import { PagedList } from "../../../kernel/PagedList";
import type { Post } from "../../../posts/Post";
import { ListPlaylist } from "./ListPlaylist";

const video = (id: string) => ({ id, contentType: "VIDEO", videoUrl: `https://a.test/${id}` });
const picture = (id: string) => ({ id, contentType: "IMAGE" });
const idsOf = ({ videos }: ListPlaylist) => videos.map(({ id }) => id);

async function loaded(posts: PagedList<Post>) {
  await posts.refresh();
  return { posts, returns: new Broadcast<void>(), refresh: () => posts.refresh() };
}

test("goes on to the next video of the list, however many pictures lie between", async () => {
  const pages = [[picture("a"), video("b")], [picture("c")], [picture("d")], [video("e")]];
  const posts = new PagedList<Post>(async (page) => ({
    items: pages[page - 1] as Post[],
    hasMore: page < pages.length,
  }));
  const list = await loaded(posts);
  // The opened video has index 1, but `start` and the videos before it count only what can be
  // played, so picture "a" is left out.
  const playlist = new ListPlaylist(posts.items[1]!, { kind: "list", list });
  // One call has to load pages 2, 3 and 4 to reach "e", which is within the five pages that
  // `loadMore` tries.
  await playlist.loadMore();
  expect(idsOf(playlist)).toEqual(["b", "e"]);
});

test("repeats no video after the list has grown at its top", async () => {
  const stock = ["a", "b", "c", "d", "e", "f"].map(video) as Post[];
  const posts = new PagedList<Post>(async (page) => ({
    items: stock.slice(2 * page - 2, 2 * page),
    hasMore: 2 * page < stock.length,
  }));
  const list = await loaded(posts);
  const playlist = new ListPlaylist(posts.items[0]!, { kind: "list", list, startsHere: true });
  // The person's own new post must stay out of the playlist, as `append` takes only what follows
  // the last known video.
  posts.insert(video("own") as Post);
  await playlist.loadMore();
  expect(idsOf(playlist)).toEqual(["a", "b", "c", "d"]);

  // Everything moves down by one place: page 2 now brings "b" and "c", which are known, so
  // `loadMore` goes on to page 3 and adds only "e" from "d" and "e".
  stock.unshift(video("new") as Post);
  await posts.refresh();
  await playlist.loadMore();
  expect(idsOf(playlist)).toEqual(["a", "b", "c", "d", "e"]);
});

test("begins anew at the top of the list, unless it has only what follows", async () => {
  const answers = [
    [video("a"), video("b"), video("c")],
    [video("new"), video("a")],
  ];
  const posts = new PagedList<Post>(async () => {
    const items = answers.shift() as Post[] | undefined;
    // In the second round of the loop below no answer is left, so the reload fails and the
    // playlist has to keep its videos.
    if (!items) throw new Error("offline");
    return { items, hasMore: false };
  });
  const list = await loaded(posts);
  const rest = new ListPlaylist(posts.items[1]!, { kind: "list", list, startsHere: true });
  expect(idsOf(rest)).toEqual(["b", "c"]);
  expect(rest.refresh).toBeUndefined();

  const playlist = new ListPlaylist(posts.items[1]!, { kind: "list", list });
  for (let time = 0; time < 2; time++) {
    // `refresh` only loads. The function that it resolves to puts the new videos in place.
    (await playlist.refresh!())();
    expect(idsOf(playlist)).toEqual(["new", "a"]);
  }
});
