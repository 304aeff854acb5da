/*
 * Drives the article controller against a test server that loses its answers, then publishes the
 * same draft again through a second controller to show that only one post comes of it.
 */
import { expect, it, vi } from "vitest";
import { environment } from "../../../api/environment";
import { useTestServer } from "../../../api/testServer";
import { getOwnPosts } from "../../../posts/calls/works";
import { postDrafts } from "../../../saved/postDrafts";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { ArticleController } from "./ArticleController";

vi.mock("../../../kernel/pause", () => ({ pause: async () => {} }));

const server = useTestServer({ samples: "people" });

it("publishes an article once, even if its answer was lost before somebody else signed in", async () => {
  await server.signIn();
  const first = new ArticleController({}, () => {});
  first.onOpen();
  const image = `${environment.apiRootUrl}/media/pictures/tulips.webp`;
  first.edit({ title: "只发一次", parts: [{ insert: { image } }, { insert: "\n" }] });
  // With the answer lost at every attempt, `publish` reports failure, though the writer's post may
  // already exist.
  await server.fail({ path: "/api/v1/newPost/create", lose_answer: true, times: 4 });
  expect(await first.publish()).toBe(false);

  const tell = vi.spyOn(CustomSnackBar, "showCenterToast");
  await server.signIn(1);
  first.scope.end();
  await expect.poll(() => tell.mock.lastCall?.[0]).toContain("已保存到草稿箱");

  await server.signIn();
  // This controller gets nothing but the draft's id, so whatever it knows of the first attempt
  // must come from the stored draft.
  const again = new ArticleController({ draftId: postDrafts.latestFirst()[0]!.id }, () => {});
  expect(await again.publish()).toBe(true);
  expect((await getOwnPosts(1, [0, 1])).items).toHaveLength(1);
});
