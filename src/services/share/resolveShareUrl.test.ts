import { afterEach, expect, it, vi } from "vitest";
import { share } from "../../api/account";
import { resolveShareUrl } from "./resolveShareUrl";

const session = vi.hoisted(() => ({ isAuthenticated: true }));
vi.mock("../../api/Session", () => ({ session }));
vi.mock("../../api/account", () => ({ share: vi.fn(async () => ({ userCode: "A1" })) }));

const POST = { id: "5", type: "post" } as const;
afterEach(() => void (session.isAuthenticated = true));

it.each([
  [" https://nimbo.test/post/5 ", "https://nimbo.test/post/5?user_code=A1"],
  ["https://nimbo.test/h5?a=1", "https://nimbo.test/h5?a=1&user_code=A1"],
  ["https://nimbo.test/h5?#/post?id=5", "https://nimbo.test/h5#/post?id=5&user_code=A1"],
  ["", ""],
])("tells in %j who shares it", async (link, marked) =>
  expect(await resolveShareUrl(link, POST)).toBe(marked),
);

it("shares without a mark when the server doesn't answer, and for guests", async () => {
  const link = "https://nimbo.test/post/5";
  vi.mocked(share).mockRejectedValueOnce(new Error("offline"));
  expect(await resolveShareUrl(link, POST)).toBe(link);
  session.isAuthenticated = false;
  expect(await resolveShareUrl(link, POST)).toBe(link);
});
