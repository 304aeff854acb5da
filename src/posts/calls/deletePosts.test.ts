import { beforeAll, expect, it, vi } from "vitest";
import { postUserInfoChange } from "../../api/account";
import { decided } from "../../api/testDecision";
import { useTestServer } from "../../api/testServer";
import type { Sending } from "../../upload/sendRequest";
import { uploadFile } from "../../upload/uploadFile";
import { createPost, PUBLISH_SCOPE } from "../publish/createPost";
import { withdrawPost } from "../publish/withdrawPost";
import { deletePosts } from "./deletePosts";

// This runtime has no XMLHttpRequest, nor a page whose server could be probed.
vi.mock("../../platform/probeNetworkReachable", () => ({
  probeNetworkReachable: async () => true,
}));
vi.mock("../../upload/sendRequest", () => ({
  async sendRequest({ url, ...sending }: Sending) {
    const answer = await fetch(url, sending);
    const { status, headers } = answer;
    return { status, text: await answer.text(), header: (name: string) => headers.get(name) };
  },
}));

const server = useTestServer({ samples: "people" });
beforeAll(() => server.signIn());

/** Gives its address. Whatever is in it, a post takes it. */
const upload = async (name: string) => (await uploadFile(new File([name], `${name}.mp3`))).fileUrl;

/** Gives the key that it was sent with, too. */
async function publish(...mediaUrls: string[]) {
  const once = decided();
  const look = { contentType: "IMAGE_SET", scope: PUBLISH_SCOPE.circle, isAi: 1 } as const;
  const post = { title: "海边", description: "雨", mediaUrls, ...look };
  return { id: await createPost(post, { once }), once };
}

it("ends the addresses of a post's files, unless something else shows them", async () => {
  const urls = await Promise.all(["own", "shared", "avatar"].map(upload));
  const [own, shared, avatar] = urls as [string, string, string];
  const found = async () => (await Promise.all(urls.map((url) => fetch(url)))).map(({ ok }) => ok);

  const { id } = await publish(own, shared, avatar);
  const other = await publish(shared);
  await postUserInfoChange({ avatarUrl: avatar });
  await deletePosts([id], decided());
  expect(await found()).toEqual([false, true, true]);

  // From a draft that names them, or another device.
  const again = await publish(own);
  expect(await found()).toEqual([true, true, true]);
  await withdrawPost(again.once, undefined);
  expect(await found()).toEqual([true, true, true]);
  await deletePosts([other.id], decided());
  expect(await found()).toEqual([true, false, true]);
});
