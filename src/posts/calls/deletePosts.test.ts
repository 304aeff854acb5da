/*
 * Checks against the test server which uploaded files disappear along with a post. Three files are
 * uploaded, then used in posts and a profile, and `found` tells after each step which of them can
 * still be fetched.
 */
import { beforeAll, expect, it, vi } from "vitest";
import { postUserInfoChange } from "../../api/account";
import { decided } from "../../api/testDecision";
import { useTestServer } from "../../api/testServer";
import type { Sending } from "../../upload/sendRequest";
import { uploadFile } from "../../upload/uploadFile";
import { createPost, PUBLISH_SCOPE } from "../publish/createPost";
import { withdrawPost } from "../publish/withdrawPost";
import { deletePosts } from "./deletePosts";

// Node has no XMLHttpRequest, and can't request a relative address, as these modules do.
vi.mock("../../platform/probeNetworkReachable", () => ({
  probeNetworkReachable: async () => true,
}));
// Sends uploads with `fetch` and returns the status, the text and a header lookup in place of the
// real answer.
vi.mock("../../upload/sendRequest", () => ({
  async sendRequest({ url, ...sending }: Sending) {
    const answer = await fetch(url, sending);
    const { status, headers } = answer;
    return { status, text: await answer.text(), header: (name: string) => headers.get(name) };
  },
}));

const server = useTestServer({ samples: "people" });
beforeAll(() => server.signIn());

/** The server accepts any kind of file in a post. */
const upload = (name: string) => uploadFile(new File([name], `${name}.mp3`));

async function publish(...mediaUrls: string[]) {
  const once = decided();
  const look = { contentType: "IMAGE_SET", scope: PUBLISH_SCOPE.circle, isAi: 1 } as const;
  const post = { title: "海边", description: "雨", mediaUrls, ...look };
  // Hands back `once` as well, since `withdrawPost` is given that decision and not the post's id.
  return { id: await createPost(post, { once }), once };
}

it("deletes a post's files on the server, unless something else shows them", async () => {
  const urls = await Promise.all(["own", "shared", "avatar"].map(upload));
  const [own, shared, avatar] = urls as [string, string, string];
  const found = async () => (await Promise.all(urls.map((url) => fetch(url)))).map(({ ok }) => ok);

  const { id } = await publish(own, shared, avatar);
  const other = await publish(shared);
  await postUserInfoChange({ avatarUrl: avatar });
  await deletePosts([id], decided());
  // Only the first file goes: the second is still in `other`, and the third is the person's
  // picture.
  expect(await found()).toEqual([false, true, true]);

  const again = await publish(own);
  expect(await found()).toEqual([true, true, true]);
  await withdrawPost(again.once, undefined);
  // Withdrawing, unlike deleting, leaves the file in place.
  expect(await found()).toEqual([true, true, true]);
  await deletePosts([other.id], decided());
  // With `other` deleted too, nothing shows the second file any more.
  expect(await found()).toEqual([true, false, true]);
});
