/*
 * Checks which faces `requestPicture` sends with a shot's prompt, and that the prompt names them
 * in the order of their addresses.
 */
import { expect, it } from "vitest";
import { ShotModel } from "../../../api/scripts/ShotModel";
import { requestPicture } from "./writeBrief";

it("sends the faces of the characters in a picture, in the order in which the prompt names them", () => {
  const shot = new ShotModel({
    shotNumber: 3,
    imagePrompt: "雨中的温言",
    description: "林夏回头。",
  });
  const wish = { kind: "picture", sceneId: "s", shotNumber: 3, ratio: "9:16" } as const;
  // 林夏 occurs only in the description and 温言 only in the prompt, so both texts are searched; 唐豆
  // occurs in neither and is left out.
  const cast = ["林夏", "唐豆", "温言"].map((name) => ({ name, faceUrl: `/${name}.jpg` }));
  expect(requestPicture(wish, shot, cast)).toMatchObject({
    visualDescription: expect.stringMatching(/^参考图2张中人物"林夏、温言"的面部,雨中的温言,/),
    referenceImageUrls: ["/林夏.jpg", "/温言.jpg"],
  });
  expect(requestPicture(wish, shot, [])).toMatchObject({ visualDescription: "雨中的温言" });

  const quiet = shot.copyWith({ imagePrompt: "空镜，雨夜，没有人物的安静画面" });
  expect(requestPicture(wish, quiet, cast)).toMatchObject({ referenceImageUrls: [] });
});
