/*
 * Runs the real queue with a mocked `publishPost`, to check that trouble with one post doesn't
 * hold up another. `send` enqueues a post under a key made from its title. The tests share one
 * queue, so each uses titles of its own.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { useTestServer } from "../../api/testServer";
import { decided } from "../../api/testDecision";
import { GStorage } from "../../storage/GStorage";
import { postDrafts } from "../../saved/postDrafts";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { publishPost } from "./publishPost";

vi.mock("./publishPost");
// These locks make nobody wait: they run the work at once.
vi.stubGlobal("navigator", {
  locks: { request: (_: string, work: () => Promise<void>) => work() },
});

const server = useTestServer({ samples: "people" });
beforeEach(async () => {
  await server.signIn();
  vi.spyOn(CustomSnackBar, "showCenterToast").mockReturnValue();
});

async function send(title: string) {
  // Imported only after the sign-in, since the module starts its queue as soon as it loads.
  const { publishQueue } = await import("./publishQueue");
  const post = { title, description: "", items: [], once: decided(title) };
  await publishQueue.enqueue(post as unknown as Parameters<typeof publishQueue.enqueue>[0], []);
  return publishQueue;
}

it("publishes the next post although the phone couldn't store how the last one went", async () => {
  vi.mocked(publishPost).mockImplementationOnce(async () => {
    // Set up only once publishing has begun, so that enqueuing the post still works and a later
    // change is the one to fail.
    vi.spyOn(GStorage.localCache, "changeAll").mockRejectedValueOnce(new Error("UnknownError"));
    throw new Error("发布失败");
  });
  await send("一");
  await send("二");
  await expect
    .poll(() => vi.mocked(publishPost).mock.calls.map(([{ title }]) => title))
    .toContain("二");
});

it("makes a waiting post a draft at once, whatever happens to the one before it", async () => {
  // Never settles, so "三" stays in work and "四" has to wait behind it.
  vi.mocked(publishPost).mockReturnValueOnce(new Promise(() => {}));
  await send("三");
  const publishQueue = await send("四");
  await publishQueue.cancelToDraft("四");
  await expect.poll(() => publishQueue.tasks.map(({ id }) => id)).not.toContain("四");
  expect(postDrafts.latestFirst()).toMatchObject([{ title: "四" }]);
});
