import { expect, it, vi } from "vitest";
import { useTestServer } from "../../api/testServer";
import { decided } from "../../api/testDecision";
import { GStorage } from "../../storage/GStorage";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { publishPost } from "./publishPost";

vi.mock("./publishPost");
vi.stubGlobal("navigator", {
  locks: { request: (_: string, work: () => Promise<void>) => work() },
});

const server = useTestServer({ samples: "people" });

it("publishes the next post although the phone couldn't store how the last one went", async () => {
  await server.signIn();
  vi.spyOn(CustomSnackBar, "showCenterToast").mockReturnValue();
  const { publishQueue } = await import("./publishQueue");
  const send = (title: string) => {
    const post = { title, description: "", items: [], once: decided(title) };
    return publishQueue.enqueue(post as unknown as Parameters<typeof publishQueue.enqueue>[0], []);
  };
  vi.mocked(publishPost).mockImplementationOnce(async () => {
    vi.spyOn(GStorage.localCache, "changeAll").mockRejectedValueOnce(new Error("UnknownError"));
    throw new Error("发布失败");
  });
  await send("一");
  await send("二");
  await expect
    .poll(() => vi.mocked(publishPost).mock.calls.map(([{ title }]) => title))
    .toContain("二");
});
