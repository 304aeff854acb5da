import type { EpisodeModel } from "../../api/scripts/EpisodeModel";
import type { SceneModel } from "../../api/scripts/SceneModel";
import type { ShotModel } from "../../api/scripts/ShotModel";

/** Old scripts hold pictures where their videos belong. */
const VIDEO = /video|\.(mp4|mov|avi|webm)$/i;

export interface Clip {
  readonly url: string;
  readonly scene: SceneModel;
  readonly shot: ShotModel;
}

export const pictureOf = ({ selectedImageUrl, generatedImages }: ShotModel): string | undefined =>
  selectedImageUrl || generatedImages[0];

export const hasPicture = (shot: ShotModel) => pictureOf(shot) !== undefined;

export const clipOf = ({ generatedVideoUrl = "" }: ShotModel): string | undefined =>
  VIDEO.test(generatedVideoUrl) ? generatedVideoUrl : undefined;

export const lacksClip = (shot: ShotModel) => hasPicture(shot) && !clipOf(shot);

/** Whether the shot has got another picture since. */
export const isOutdated = (shot: ShotModel) =>
  Boolean(clipOf(shot) && shot.videoImageUrl) && shot.videoImageUrl !== pictureOf(shot);

export const hasOtherRatio = (shot: ShotModel, ratio: string) =>
  Boolean(clipOf(shot) && shot.videoRatio) && shot.videoRatio !== ratio;

/** The shape in which somebody has begun to paint. */
export const ratioOf = (episodes: readonly EpisodeModel[]): string | undefined =>
  episodes
    .flatMap(({ scenes }) => scenes.flatMap(({ shots }) => shots))
    .find(({ imageRatio }) => imageRatio)?.imageRatio;

/** Whether its pictures have another shape than a clip of this ratio. */
export const hasOddPicture = (shot: ShotModel, ratio: string) =>
  Boolean(hasPicture(shot) && shot.imageRatio) && shot.imageRatio !== ratio;

/** Whether the episode's clips are others by now than those in its film. */
export function hasOldFilm(episode: EpisodeModel): boolean {
  const { finalVideoUrl, finalVideoClips: joined } = episode;
  if (!finalVideoUrl || joined.length === 0) return false;
  const urls = clipsOf(episode).map(({ url }) => url);
  return urls.length !== joined.length || urls.some((url, index) => url !== joined[index]);
}

/** What the film of an episode would lack, or nothing. */
export function describeGaps({ scenes }: EpisodeModel): string {
  const shots = scenes.flatMap((scene) => scene.shots);
  const missing = shots.filter((shot) => !clipOf(shot)).length;
  const outdated = shots.filter(isOutdated).length;
  return [
    missing > 0 && `${missing}个镜头还没有视频`,
    outdated > 0 && `${outdated}个镜头换过图片，视频还是旧的`,
  ]
    .filter(Boolean)
    .join("，");
}

/** In the order in which the story is told. */
export function clipsOf({ scenes }: EpisodeModel): Clip[] {
  return scenes.flatMap((scene) =>
    inOrder(scene.shots).flatMap((shot) => {
      const url = clipOf(shot);
      return url ? [{ url, scene, shot }] : [];
    }),
  );
}

/** The picture that the episode's film begins with. Nothing if that can't be told any more. */
export function openingOf(episode: EpisodeModel): string | undefined {
  const clips = clipsOf(episode);
  const [opening = clips[0]?.url] = episode.finalVideoClips;
  const shot = clips.find(({ url }) => url === opening)?.shot;
  return shot && (shot.videoImageUrl || pictureOf(shot));
}

export const inOrder = (shots: readonly ShotModel[]) =>
  shots.toSorted((one, other) => one.shotNumber - other.shotNumber);

/** What happens in the shot's clip. */
export const actionOf = (scene: SceneModel, shot: ShotModel) =>
  shot.videoPrompt || shot.description || scene.description;

export function describeClip(scene: SceneModel, shot: ShotModel, ratio: string): string {
  const { videoPrompt, shotNumber, shotType, duration } = shot;
  return [
    "🎬 视频生成提示词",
    `📍 场景：${scene.location}\n🎞️ 分镜：第 ${shotNumber} 个镜头`,
    `📝 ${videoPrompt ? "提示词" : "场景描述"}：\n${actionOf(scene, shot)}`,
    [
      "⚙️ 生成参数：",
      `• 镜头类型：${videoPrompt ? shotType : "中景镜头 (medium_shot)"}`,
      `• 时长：${videoPrompt ? duration : 5}秒`,
      `• 比例：${ratio}`,
    ].join("\n"),
    `🖼️ 参考图片：\n${pictureOf(shot)}`,
    ...(videoPrompt ? [] : ["⚠️ 注意：未找到存储的视频提示词，显示默认信息"]),
  ].join("\n\n");
}
