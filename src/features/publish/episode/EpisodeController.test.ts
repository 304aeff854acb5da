import { expect, it, vi } from "vitest";
import { useTestServer } from "../../../api/testServer";
import { pages } from "../../../kernel/PageStack";
import { EpisodeController } from "./EpisodeController";

const server = useTestServer({ samples: "people", hasOwnCalls: false });
/** Nobody agrees to what they are asked. */
const questions = vi.spyOn(pages, "openOverlay").mockResolvedValue(false);

/** Comes to the page anew, and taps 发布到平台. */
async function publish(clip: string) {
  const visit = { episodeId: "episode-1", videoUrl: `/media/clips/${clip}.mp4` };
  const controller = new EpisodeController(visit, () => {});
  controller.edit({ title: "第一集", coverUrl: "/media/clips/city.jpg" });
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
