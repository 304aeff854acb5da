import { expect, it } from "vitest";
import { EpisodeModel } from "../../api/scripts/EpisodeModel";
import { SceneModel } from "../../api/scripts/SceneModel";
import { ShotModel } from "../../api/scripts/ShotModel";
import { clipsOf, pictureWish } from "./shotRules";

const sceneOf = (id: string, count: number) =>
  new SceneModel({
    id,
    shots: Array.from({ length: count }, (_, index) => {
      const shotNumber = count - index;
      return new ShotModel({ shotNumber, generatedVideoUrl: `/${id}/${shotNumber}.MP4` });
    }),
  });

it("tells the story in its order, whatever the scenes are called", () => {
  const scenes = [sceneOf("s_1", 12), sceneOf("s_12", 2), sceneOf("s", 1)];
  const urls = clipsOf(new EpisodeModel({ scenes })).map(({ url }) => url);
  const first = Array.from({ length: 12 }, (_, index) => `/s_1/${index + 1}.MP4`);
  expect(urls).toEqual([...first, "/s_12/1.MP4", "/s_12/2.MP4", "/s/1.MP4"]);
});

it("takes no picture for a clip", () => {
  const shot = new ShotModel({ shotNumber: 1, generatedVideoUrl: "/made/1.png" });
  const scenes = [new SceneModel({ id: "s", shots: [shot] })];
  expect(clipsOf(new EpisodeModel({ scenes }))).toEqual([]);
});

it("sends the faces of those who are seen, in the order in which it names them", () => {
  const shot = new ShotModel({
    shotNumber: 3,
    imagePrompt: "雨中的温言",
    description: "林夏回头。",
  });
  const cast = ["林夏", "唐豆", "温言"].map((name) => ({ name, faceUrl: `/${name}.jpg` }));
  const scene = new SceneModel({ id: "s" });
  expect(pictureWish(scene, shot, { cast, ratio: "9:16" })).toMatchObject({
    request: {
      visualDescription: expect.stringMatching(/^参考图2张中人物"林夏、温言"的面部,雨中的温言,/),
      referenceImageUrls: ["/林夏.jpg", "/温言.jpg"],
    },
  });
  const alone = pictureWish(scene, shot, { cast: [], ratio: "9:16" });
  expect(alone).toMatchObject({ request: { visualDescription: "雨中的温言" } });
});
