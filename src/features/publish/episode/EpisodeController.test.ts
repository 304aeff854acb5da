import { expect, it, vi } from "vitest";
import { environment } from "../../../api/environment";
import { useTestServer } from "../../../api/testServer";
import { pages } from "../../../kernel/PageStack";
import { getOwnPosts } from "../../../posts/calls/works";
import { EpisodeController } from "./EpisodeController";

vi.mock("../../../kernel/pause", () => ({ pause: async () => {} }));

const server = useTestServer({ samples: "people", hasOwnCalls: false });
/** Nobody agrees to what they are asked. */
const questions = vi.spyOn(pages, "openOverlay").mockResolvedValue(false);

function openPage(clip: string): EpisodeController {
  const visit = {
    episodeId: "episode-1",
    videoUrl: `${environment.apiRootUrl}/media/clips/${clip}.mp4`,
  };
  const controller = new EpisodeController(visit, () => {});
  controller.edit({ title: "第一集", coverUrl: "/media/clips/city.jpg" });
  return controller;
}

/** Comes to the page anew, and taps 发布到平台. */
async function publish(clip: string) {
  const controller = openPage(clip);
  await controller.publish();
  return controller.post;
}

it("knows by itself which films the person has published, and asks before a second time", async () => {
  await server.signIn(0);
  await server.fail({ path: "/api/v1/video/publish", status: 422 });
  expect(await publish("city")).toBe("none");
  expect(await publish("city")).toBe("new");
  expect(questions).not.toHaveBeenCalled();

  expect(await publish("city")).toBe("earlier");
  expect(questions).toHaveBeenCalledOnce();
  expect(await publish("harbour")).toBe("new");

  await server.signIn(1);
  expect(await publish("city")).toBe("new");
});

it("asks before a second time also where the first answer was lost, in an earlier visit", async () => {
  await server.signIn(1);
  await server.fail({ path: "/api/v1/video/publish", lose_answer: true, times: 4 });
  expect(await publish("harbour")).toBe("none");
  questions.mockClear();
  expect(await publish("harbour")).toBe("earlier");
  expect(questions).toHaveBeenCalledOnce();
});

it("lets another try take the place of one whose answer was lost", async () => {
  await server.signIn(2);
  await server.fail({ path: "/api/v1/video/publish", lose_answer: true, times: 4 });
  const controller = openPage("harbour");
  await controller.publish();
  expect(controller.post).toBe("none");
  controller.edit({ title: "第一集：来信" });
  await controller.publish();
  expect(controller.post).toBe("new");
  const { items } = await getOwnPosts(1);
  expect(items.map(({ title }) => title).filter((title) => title.startsWith("第一集"))).toEqual([
    "第一集：来信",
  ]);
});
