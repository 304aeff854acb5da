/*
 * Tests how the works on another person's page get their author and their titles, with the
 * controller running against the test server. The first test strips author data from the replies,
 * the second compares a stored post with its card title.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { useTestServer } from "../../../api/testServer";
import type { PageEntry } from "../../../kernel/PageEntry";
import { getCirclePosts } from "../../../posts/calls/works";
import { OtherPersonHomeController, titled } from "./OtherPersonHomeController";

const server = useTestServer();
beforeEach(() => server.signIn());
afterEach(() => vi.restoreAllMocks());

// Setting a field to `undefined` removes it from the reply, since JSON leaves such fields out.
it.each([
  ["nobody", { user_id: undefined, user_info: undefined }],
  ["only the author's id", { user_info: undefined }],
])("names the author of works for which the server tells %s", async (_, told) => {
  const { author } = (await getCirclePosts("hot", 1)).items[0]!;
  // Kept before the spy replaces `fetch`. Calling the global one inside the mock would call the
  // mock again without end.
  const send = fetch;
  vi.spyOn(globalThis, "fetch").mockImplementation(async (url, options) => {
    const reply = await send(url, options);
    // Other requests, such as the one for the profile, get their real reply.
    if (!String(url).endsWith("/newPost/user/list")) return reply;
    const { data } = await reply.json();
    const items = data.items.map((post: object) => ({ ...post, ...told }));
    return Response.json({ data: { ...data, items } });
  });
  // An empty object will do as the page, because loading the profile and works doesn't touch it.
  const home = new OtherPersonHomeController({} as PageEntry, author.id);
  // Must not be awaited yet: `fetchWorks` waits for the profile, which is requested only in the
  // next line.
  const works = home.works.refresh();
  await home.load();
  await works;
  const { id, name, avatarUrl } = author;
  expect(home.works.posts.items[0]).toMatchObject({ userId: id, author: { id, name, avatarUrl } });
});

it("leaves a post without a title as it is, since its page would show the text twice", async () => {
  const posts = await getCirclePosts("hot", 1);
  const untitled = posts.items.find(({ title, isLongArticle }) => !title && !isLongArticle)!;
  const home = new OtherPersonHomeController({} as PageEntry, untitled.userId);
  await home.works.refresh();
  const work = home.works.posts.items.find(({ id }) => id === untitled.id)!;
  expect(work.title).toBe("");
  // `titled` returns a copy for the card, while the work in the list keeps its empty title.
  expect(titled(work).title).toBe(untitled.description);
});
