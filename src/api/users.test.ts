/*
 * Checks how `getUserInfoAll` puts a profile together from the many shapes of a reply, and when it
 * gives up. Before each test a sample person signs in at the test server. `answer` then replaces
 * `fetch` for as many calls as it gets replies, in their order; later calls reach the test server
 * again.
 */
import { beforeEach, expect, it, onTestFinished, vi } from "vitest";
import { hostedLogin } from "./HostedLogin";
import { session } from "./Session";
import { useTestServer } from "./testServer";
import { getUserInfoAll } from "./users";

const server = useTestServer({ samples: "people" });
beforeEach(async () => void (await server.signIn()));

/** Gives these replies to the next calls, whichever they are. */
function answer(...replies: readonly unknown[]): void {
  const network = vi.spyOn(globalThis, "fetch");
  // A ready `Response`, such as a 404, goes out as it is; anything else is wrapped as a successful
  // JSON reply.
  for (const reply of replies)
    network.mockImplementationOnce(async () =>
      reply instanceof Response ? reply : Response.json(reply),
    );
  // Runs after a failed test too, so that no unused reply is left for the next one.
  onTestFinished(() => network.mockRestore());
}

/**
 * This and the next are functions because the body of a `Response` can be read only once. A 404
 * counts as "there is no profile", a 502 as a failure.
 */
const missing = () => Response.json({ detail: "Not Found" }, { status: 404 });
const trouble = () => Response.json({ detail: "Bad Gateway" }, { status: 502 });

it.each([
  [
    "both parts",
    { user_info: { user_name: "深处", like_count: 0 }, user_data: { user_id: 8, like_count: "3" } },
    { id: "8", name: "深处", likeCount: 3 },
  ],
  [
    "the other names, as the first ones are empty",
    { user_info: {}, userInfo: { nickname: "深处" }, user_data: null, userData: { like_count: 3 } },
    { id: "7", name: "深处", likeCount: 3 },
  ],
  [
    "the top",
    { user_name: "深处", followed_be_user_count: 4, followed_status: "1" },
    { id: "7", name: "深处", fansCount: 4, isFollowed: true },
  ],
  [
    "beside empty data",
    { data: [], user_info: { user_id: 8, user_name: "深处" }, user_data: { like_count: 3 } },
    { id: "8", name: "深处", likeCount: 3 },
  ],
  [
    "one part and the top",
    {
      user_info: { user_id: "7", user_name: "深处", user_bio: null },
      user_bio: "海",
      like_count: 3,
    },
    { name: "深处", bio: "海", likeCount: 3 },
  ],
  ["an emptied signature", { user_name: "深处", user_bio: "", sign: "旧" }, { bio: "" }],
])("reads a profile from %s", async (_, data, profile) => {
  // A case that has its own `data` is the whole reply; the others are wrapped into a successful
  // one. Where a case brings no id, the "7" that was asked for is expected in the profile.
  answer("data" in data ? data : { success: true, data });
  expect(await getUserInfoAll("7")).toMatchObject(profile);
});

// The text "NULL" counts as empty, so the next name is tried. Blanks and quotation marks are
// stripped, a missing scheme becomes https, and a given http stays.
it.each([
  [{ user_back_url: "NULL", back_url: "//nimbo.test/a.png" }, "https://nimbo.test/a.png"],
  [{ background_url: " `nimbo.test/a.png` " }, "https://nimbo.test/a.png"],
  [{ user_background_url: "http://nimbo.test/a.png" }, "http://nimbo.test/a.png"],
])("finds the background in %j", async (user_info, backgroundUrl) => {
  answer({ user_info: { user_name: "深处", ...user_info } });
  expect((await getUserInfoAll("7")).backgroundUrl).toBe(backgroundUrl);
});

// A zero count is as good as nothing: a profile needs at least one value that isn't empty, zero or
// false.
it.each([{}, { user_info: {}, user_data: { like_count: 0 } }, { success: true, message: "ok" }])(
  "takes %j for no profile",
  async (reply) => {
    answer(reply);
    await expect(getUserInfoAll("7")).rejects.toThrow("用户信息为空");
  },
);

it("finds one's own profile wherever a server has it", async () => {
  // The test server's own answer comes first, as the measure for what the later replies leave out.
  const { id, name, fansCount } = await getUserInfoAll();
  answer({
    data: { result: { user_info: {}, userInfo: { userid: 9, name: "深处" }, fansCount: 41 } },
  });
  expect(await getUserInfoAll()).toMatchObject({ id: "9", name: "深处", fansCount: 41 });
  answer({ stats: { fansCount: "41" } });
  expect(await getUserInfoAll()).toMatchObject({ id, name, fansCount: 41 });
  // An empty first reply and a failed second call must not spoil the profile, as the calls after
  // them still reach the test server.
  answer({ data: null }, trouble());
  expect(await getUserInfoAll()).toMatchObject({ id, name, fansCount });
});

it("gives what the login knows to a person without a profile, but not after a failed call", async () => {
  const user_metadata = {
    im_user_id: "im-7",
    userid: "7",
    name: "新人",
    avatar_url: "https://a.test/1",
  };
  const notes = { user: { user_metadata } } as never;
  // `currentSession` is read through a getter, so the getter is what gets replaced.
  const spy = vi.spyOn(hostedLogin, "currentSession", "get").mockReturnValue(notes);
  onTestFinished(() => spy.mockRestore());
  const newcomer = { id: "7", name: "新人", avatarUrl: "https://a.test/1", fansCount: 0 };

  answer({ user_info: null }, {}, missing());
  expect(await getUserInfoAll()).toMatchObject(newcomer);
  answer(missing(), missing(), missing());
  expect(await getUserInfoAll()).toMatchObject(newcomer);

  // One 502 among the replies is enough to fail. Otherwise a passing trouble of the server would
  // make a person with a profile look like a newcomer.
  answer({ user_info: null }, trouble(), missing());
  await expect(getUserInfoAll()).rejects.toThrow();
  answer(trouble());
  await expect(getUserInfoAll()).rejects.toThrow();
});

it("takes nobody else's answer when the account changes meanwhile", async () => {
  // The other person signs in while the request is under way. The replacement holds for one call
  // only, so the calls of `signIn` itself get through to the server.
  vi.spyOn(globalThis, "fetch").mockImplementationOnce(async () => {
    await server.signIn(1);
    return Response.json({ data: {} });
  });
  await expect(getUserInfoAll()).rejects.toThrow("账号已切换");
  await session.logout();
});
