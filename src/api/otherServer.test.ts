/*
 * Checks that the calls cope with a server that answers in other ways than usual: no list of
 * faces, a refusal where a task was expected, and a bare value after publishing. The test server
 * is set up with `hasOwnCalls: false` for this.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { getUserAccessibleFaces, getUserFaces } from "./faces";
import { generateImage } from "./generation";
import { lacksPoints } from "./lacksPoints";
import { decided } from "./testDecision";
import { useTestServer } from "./testServer";
import { publishVideoToPlatform } from "./videoPublish";

const server = useTestServer({ samples: "people", hasOwnCalls: false });
beforeEach(() => server.signIn());

it("takes a missing list of faces for an empty one", async () => {
  // Both calls have to resolve to an empty list instead of throwing.
  expect(await getUserFaces()).toEqual([]);
  expect(await getUserAccessibleFaces()).toEqual([]);
});

it("finds a refusal in the place of a task", async () => {
  await server.setOutcome("unaffordable");
  const run = { prompt: "竹林", width: 360, height: 640, taskCount: 1, referenceImageUrls: [] };
  const asked = generateImage({ ...run, model: "qingcao-image", watermark: true }, decided());
  // Turns the rejection into a value, so that `lacksPoints` can examine the error itself.
  const failure: unknown = await asked.catch((error: unknown) => error);
  expect(lacksPoints(failure)).toBe(true);
});

// None of these bodies is an object with fields, and the empty one isn't even JSON. Publishing
// must still resolve, with nothing to report about the film.
it.each(["true", "[]", ""])(
  "takes a film for published if the answer is just '%s'",
  async (text) => {
    const film = { episodeId: "", title: "第一集", description: "", tags: [], category: "剧情" };
    const urls = { videoUrl: "/media/clips/city.mp4", coverUrl: "/media/clips/city.jpg" };
    vi.spyOn(globalThis, "fetch").mockResolvedValueOnce(new Response(text));
    const publishing = publishVideoToPlatform({ ...film, ...urls, isPublic: true }, decided());
    expect(await publishing).toBeUndefined();
  },
);
