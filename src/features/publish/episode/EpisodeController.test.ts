/*
 * Runs EpisodeController against a test server to settle when a publication counts as none,
 * earlier or new, and when the person is asked before publishing again. Each test plans the
 * failures it needs: some refuse a request, others lose only the answer. The spy on questions
 * lives through the whole run, so later tests clear it before they count.
 */
import { expect, it, vi } from "vitest";
import { environment } from "../../../api/environment";
import { useTestServer } from "../../../api/testServer";
import { pages } from "../../../kernel/PageStack";
import { tapGuard } from "../../../kernel/TapGuard";
import { picker } from "../../../platform/picker";
import { getOwnPosts } from "../../../posts/calls/works";
import { EpisodeController } from "./EpisodeController";

// Ends every pause at once, so that no test has to sit through one.
vi.mock("../../../kernel/pause", () => ({ pause: async () => {} }));
/** These functions don't run in Node.js. The text of each file here names a cover that the server has. */
vi.mock("../../../media/limitImageSize", () => ({ limitImageSize: (file: File) => file }));
vi.mock("../../../upload/uploadFile", () => ({
  uploadFile: async (file: File) => `/media/clips/${await file.text()}.jpg`,
}));

/**
 * Stubbed so that a test can publish several times in a row without the guard noting a change in
 * between. The last test gives it an effect for one call.
 */
const noteChange = vi.spyOn(tapGuard, "noteChange").mockReturnValue();

const server = useTestServer({ samples: "people", hasOwnCalls: false });
/** Declines every question. */
const questions = vi.spyOn(pages, "openOverlay").mockResolvedValue(false);

/**
 * The form passes the checks of publish and already has a cover, so none has to be made or
 * uploaded.
 */
function openPage(clip: string): EpisodeController {
  const visit = {
    episodeId: "episode-1",
    videoUrl: `${environment.apiRootUrl}/media/clips/${clip}.mp4`,
  };
  const controller = new EpisodeController(visit);
  controller.edit({ title: "第一集", coverUrl: "/media/clips/city.jpg" });
  return controller;
}

/**
 * Every call makes a new controller, as a new visit would. What an earlier call left in its
 * controller's fields is therefore out of reach, and the answer must come from the server or the
 * device.
 */
async function publish(clip: string) {
  const controller = openPage(clip);
  await controller.publish();
  return controller.publication;
}

it("remembers which videos the person has published, and asks before publishing one again", async () => {
  await server.signIn(0);
  await server.fail({ path: "/api/v1/video/publish", status: 422 });
  // The refused attempt creates no post, so the next one counts as new and raises no question.
  expect(await publish("city")).toBe("none");
  expect(await publish("city")).toBe("new");
  expect(questions).not.toHaveBeenCalled();

  // The question is declined, so nothing is sent and the publication stays at what the search
  // found.
  expect(await publish("city")).toBe("earlier");
  expect(questions).toHaveBeenCalledOnce();
  expect(await publish("harbour")).toBe("new");

  // Another person's posts don't count: for this account the same video is new.
  await server.signIn(1);
  expect(await publish("city")).toBe("new");
});

it("asks before publishing again also if the first answer was lost in an earlier visit", async () => {
  await server.signIn(1);
  // The server carries out the request but its answer gets lost, often enough for the whole
  // attempt to fail.
  await server.fail({ path: "/api/v1/video/publish", lose_answer: true, times: 4 });
  expect(await publish("harbour")).toBe("none");
  questions.mockClear();
  expect(await publish("harbour")).toBe("earlier");
  expect(questions).toHaveBeenCalledOnce();
});

// Here one controller makes both attempts, so it still has the trace of the first. It therefore
// asks nothing, deletes the post with the old title and publishes under the new one, which leaves
// a single post.
it("replaces the post of an attempt whose answer was lost", async () => {
  await server.signIn(2);
  await server.fail({ path: "/api/v1/video/publish", lose_answer: true, times: 4 });
  const controller = openPage("harbour");
  await controller.publish();
  expect(controller.publication).toBe("none");
  controller.edit({ title: "第一集：来信" });
  await controller.publish();
  expect(controller.publication).toBe("new");
  const { items } = await getOwnPosts(1);
  expect(items.map(({ title }) => title).filter((title) => title.startsWith("第一集"))).toEqual([
    "第一集：来信",
  ]);
});

it("restores the form of the last visit until the video is published", async () => {
  await server.signIn(2);
  const videoUrl = `${environment.apiRootUrl}/media/clips/city.mp4`;
  const visit = (description: string) =>
    new EpisodeController({ videoUrl, episode: { id: "episode-2", title: "第二集", description } });
  const first = visit("旧信");
  first.onOpen();
  // The text of the file decides the uploaded address: "harbour" becomes /media/clips/harbour.jpg.
  vi.spyOn(picker, "pickImage").mockResolvedValue(new File(["harbour"], "封面.jpg"));
  await first.pickCover();
  first.edit({ title: "第二集：灯塔", tags: "古" });
  first.scope.end();

  const second = visit("两封旧信");
  second.onOpen();
  // Title, tags and cover were edited and stay. The description wasn't, so it takes the episode's
  // new text.
  expect(second.form).toEqual({ ...first.form, description: "两封旧信" });
  await second.publish();
  expect(second.publication).toBe("new");
  second.scope.end();
  const [post] = (await getOwnPosts(1)).items;
  expect(post).toMatchObject({ title: "第二集：灯塔", description: "两封旧信" });
  expect(post!.coverUrl).toContain("/media/clips/harbour.jpg");
  // Publishing has settled the form, so the next visit starts from the episode's own values again.
  expect(visit("旧信").form).toMatchObject({ title: "第二集", tags: "", ownCover: "" });
});

it("offers nothing to the second tap of a double tap", async () => {
  await server.signIn(2);
  // A successful publish notes a change, and from then on the guard regards taps as hasty. The
  // second call gets no decision and ends before any question.
  noteChange.mockImplementationOnce(() => void (tapGuard.isHasty = true));
  questions.mockClear();
  const controller = openPage("lanterns");
  await controller.publish();
  await controller.publish();
  expect([controller.publication, questions.mock.calls.length]).toEqual(["new", 0]);
  // The guard is shared by the whole module, so the change has to be undone.
  tapGuard.isHasty = false;
});
