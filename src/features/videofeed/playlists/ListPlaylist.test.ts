import { expect, test } from "vitest";
import { PagedList } from "../../../kernel/PagedList";
import type { Post } from "../../../posts/Post";
import { ListPlaylist } from "./ListPlaylist";

const video = (id: string) => ({ id, contentType: "VIDEO", videoUrl: `https://a.test/${id}` });
const picture = (id: string) => ({ id, contentType: "IMAGE" });

test("goes on to the next video of the list, however many pictures lie between", async () => {
  const pages = [[picture("a"), video("b")], [picture("c")], [picture("d")], [video("e")]];
  const posts = new PagedList<Post>(async (page) => ({
    items: pages[page - 1] as Post[],
    hasMore: page < pages.length,
  }));
  await posts.refresh();
  const playlist = new ListPlaylist(posts.items[1]!, { kind: "list", posts });
  await playlist.loadMore();
  expect(playlist.videos.map(({ id }) => id)).toEqual(["b", "e"]);
});
