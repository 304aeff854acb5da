/*
 * Turns a wish and the current script into a brief, which holds what is needed to submit one job.
 * `writeBrief` looks up the shot or episode in the script it is given, and throws an `ApiError`
 * with a message for the person if something needed is missing. Pictures get a prompt that
 * introduces the characters' faces, while clips start from the picture that the shot already has.
 * The script itself is only read.
 */
import { ApiError } from "../../../api/ApiError";
import type { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import type { SceneModel } from "../../../api/scripts/SceneModel";
import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import type { ShotModel } from "../../../api/scripts/ShotModel";
import type { ShotImageRequest, ShotVideoRequest } from "../../../api/shots";
import { withCurrentNames } from "../../../scripts/castNames";
import { findPart } from "../../../scripts/changePart";
import { type CastMember, findFaces } from "../faces/faces";
import { actionOf, clipsOf, hasOddPicture, pictureOf, type Take } from "../shotRules";
import { findShot, storyOf } from "./changeShot";
import type { ShotWish, Wish } from "./Wish";

/**
 * `Production` stores the brief with its job and sends the same one again after an interruption,
 * so later changes to the script don't alter it.
 */
export type Brief =
  | { readonly kind: "shots"; readonly sceneId: string }
  | {
      readonly kind: "picture";
      readonly request: ShotImageRequest;
      /** The text of the shot, from `storyOf`. The result is only put into a shot with this text. */
      readonly about?: string;
    }
  | { readonly kind: "clip"; readonly request: ShotVideoRequest; readonly about?: string }
  | { readonly kind: "film"; readonly episodeId: string; readonly clipUrls: readonly string[] };

const LOOK = "HDR效果,写实,8K分辨率,视觉创意,大片美学,前卫艺术,大师杰作";

export function writeBrief(script: ScriptModel, wish: Wish): Brief {
  switch (wish.kind) {
    case "shots":
      return wish;
    case "picture": {
      const { shot } = findTake(script, wish);
      // The texts get the current names first, because `requestPicture` finds the faces by
      // searching for the names that the characters have now.
      const named = shot.copyWith({
        description: withCurrentNames(shot.description, script),
        imagePrompt: withCurrentNames(shot.imagePrompt, script),
      });
      const request = requestPicture(wish, named, findFaces(script.characters));
      return { kind: "picture", request, about: storyOf(script, shot) };
    }
    case "clip": {
      const take = findTake(script, wish);
      return { kind: "clip", request: requestClip(wish, take), about: storyOf(script, take.shot) };
    }
    case "film": {
      const episode = findPart(script, wish.episodeId) as EpisodeModel | undefined;
      if (!episode) throw new ApiError("未找到分集");
      return { ...wish, clipUrls: clipsOf(episode).map(({ url }) => url) };
    }
  }
}

function findTake(script: ScriptModel, wish: ShotWish): Take {
  // A wish has no `about`, so the number alone decides which shot is meant. The brief then records
  // the text of the shot that was found.
  const shot = findShot(script, wish);
  if (!shot) throw new ApiError("该镜头已被删除");
  // The cast holds because `findShot` has just found the shot in the scene with this id.
  return { scene: findPart(script, wish.sceneId) as SceneModel, shot };
}

export function requestPicture(
  { sceneId, shotNumber, ratio }: ShotWish,
  shot: ShotModel,
  cast: readonly CastMember[],
): ShotImageRequest {
  const words = shot.imagePrompt || shot.description;
  // The filter keeps the order of `cast`, whatever the order in the text. The line break between
  // the two texts prevents a match across their border.
  const named = cast.filter(({ name }) => `${words}\n${shot.description}`.includes(name));
  // "没有人物" means that nobody is in the picture. The description may still mention names.
  const seen = words.includes("没有人物") ? [] : named;
  // Names and addresses both come from `seen`, so their orders agree. Without faces, the words are
  // sent alone, without `LOOK`.
  return {
    sceneId,
    shotNumber,
    visualDescription: seen.length > 0 ? `${introduce(seen)}${words},${LOOK}` : words,
    ratio,
    referenceImageUrls: seen.map(({ faceUrl }) => faceUrl),
  };
}

/** Lists the characters in the order of the reference pictures, so that each of them gets the right face. */
function introduce(cast: readonly CastMember[]): string {
  const names = cast.map(({ name }) => name).join("、");
  // Two characters give 参考图2张中人物"林夏、温言"的面部, and a single one gives 参考图1中人物"林夏"的面部, without the 张.
  return `参考图${cast.length}${cast.length > 1 ? "张" : ""}中人物"${names}"的面部,`;
}

function requestClip(
  { sceneId, shotNumber, ratio }: ShotWish,
  { scene, shot }: Take,
): ShotVideoRequest {
  // `Production` holds a clip back while its shot's picture is being made. If that failed and the
  // shot has no picture, the clip fails here, before anything is submitted.
  const selectedImageUrl = pictureOf(shot);
  if (!selectedImageUrl) throw new ApiError("该镜头还没有图片");
  // A clip with another ratio would cut off parts of the picture.
  if (hasOddPicture(shot, ratio)) throw new ApiError(`图片还不是${ratio}，请重新生成`);
  return {
    sceneId,
    shotNumber,
    selectedImageUrl,
    actionDescription: `场景"${scene.location}"中的动作：${actionOf(scene, shot)}`,
    ratio,
  };
}
