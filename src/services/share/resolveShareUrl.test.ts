/*
 * Checks which marks and which host a shared link ends up with. The session and the account
 * request are mocked, while the URL handling runs for real, so each row of the table goes through
 * parsing, the change of host and the query change together. The last case covers the links that
 * must stay as they are.
 */
import { afterEach, expect, it, vi } from "vitest";
import { share } from "../../api/account";
import { environment } from "../../api/environment";
import { resolveShareUrl } from "./resolveShareUrl";

/**
 * `vi.mock` factories are lifted above the imports, so the object they use has to be created by
 * `vi.hoisted` as well.
 */
const session = vi.hoisted(() => ({ isAuthenticated: true }));
vi.mock("../../api/Session", () => ({ session }));
vi.mock("../../api/account", () => ({ share: vi.fn(async () => ({ userCode: "A1" })) }));

environment.h5BaseUrl = "https://nimbo.test";
environment.linkRoots = ["https://www.test", "https://campaigns.test"];

const POST = { id: "5", type: "post" } as const;
afterEach(() => void (session.isAuthenticated = true));

it.each([
  [" https://nimbo.test/post/5 ", "https://nimbo.test/post/5?user_code=A1"],
  ["https://nimbo.test/h5?a=1", "https://nimbo.test/h5?a=1&user_code=A1"],
  ["https://nimbo.test/h5?#/post?id=5", "https://nimbo.test/h5#/post?id=5&user_code=A1"],
  ["https://nimbo.test/h5?t=0#/a?t=1&t=2", "https://nimbo.test/h5#/a?t=1&t=2&user_code=A1"],
  ["https://nimbo.test/h5#/a?to=/b?c=1", "https://nimbo.test/h5#/a?to=%2Fb%3Fc%3D1&user_code=A1"],
  [
    "https://www.test/nimboMobile/?from=app#/user/8",
    "https://nimbo.test/nimboMobile/#/user/8?from=app&user_code=A1",
  ],
  ["https://campaigns.test/activity/a#top", "https://campaigns.test/activity/a?user_code=A1#top"],
  ["", ""],
])("adds the sharing person to %j", async (link, marked) =>
  expect(await resolveShareUrl(link, POST)).toBe(marked),
);

it("shares without a mark when the server doesn't answer, and for guests", async () => {
  const link = "https://nimbo.test/post/5";
  // The rejection is used up by the first call. If a guest's link still asked for a mark, the
  // second call would get A1 and fail.
  vi.mocked(share).mockRejectedValueOnce(new Error("offline"));
  expect(await resolveShareUrl(link, POST)).toBe(link);
  session.isAuthenticated = false;
  expect(await resolveShareUrl(link, POST)).toBe(link);
});
