import type { EpisodeModel } from "../../api/scripts/EpisodeModel";
import type { SceneModel } from "../../api/scripts/SceneModel";
import type { ShotModel } from "../../api/scripts/ShotModel";

/** `generatedVideoUrl` may also contain the address of a picture. */
const VIDEO = /video|\.(mp4|mov|avi|webm)$/i;

export interface Take {
  readonly scene: SceneModel;
  readonly shot: ShotModel;
}

export interface Clip extends Take {
  readonly url: string;
}

export const pictureOf = ({ selectedImageUrl, generatedImages }: ShotModel): string | undefined =>
  selectedImageUrl || generatedImages[0];

export const hasPicture = (shot: ShotModel) => pictureOf(shot) !== undefined;

/** If it is known from which picture a run made the address, it is a clip's, whatever its ending. */
export const clipOf = ({ generatedVideoUrl: url, videoImageUrl }: ShotModel): string | undefined =>
  url && (videoImageUrl || VIDEO.test(url)) ? url : undefined;

export const hasClip = (shot: ShotModel) => clipOf(shot) !== undefined;

export const lacksClip = (shot: ShotModel) => hasPicture(shot) && !hasClip(shot);

/** Whether the shot's clip is known to be made from another picture than the present one. */
export const isOutdated = (shot: ShotModel) =>
  Boolean(clipOf(shot) && shot.videoImageUrl) && shot.videoImageUrl !== pictureOf(shot);

export const hasOtherRatio = (shot: ShotModel, ratio: string) =>
  Boolean(clipOf(shot) && shot.videoRatio) && shot.videoRatio !== ratio;

export const ratioOf = (episodes: readonly EpisodeModel[]): string | undefined =>
  episodes
    .flatMap(({ scenes }) => scenes.flatMap(({ shots }) => shots))
    .find(({ imageRatio }) => imageRatio)?.imageRatio;

/** Whether the shot's picture is known to have another ratio than `ratio`. */
export const hasOddPicture = (shot: ShotModel, ratio: string) =>
  Boolean(hasPicture(shot) && shot.imageRatio) && shot.imageRatio !== ratio;

/** Whether clips are known to have changed since the episode's film was made. */
export function hasOldFilm(episode: EpisodeModel): boolean {
  const { finalVideoUrl, finalVideoClips: joined } = episode;
  if (!finalVideoUrl || joined.length === 0) return false;
  const urls = clipsOf(episode).map(({ url }) => url);
  return urls.length !== joined.length || urls.some((url, index) => url !== joined[index]);
}

export function describeGaps({ scenes }: EpisodeModel): string {
  const shots = scenes.flatMap((scene) => scene.shots);
  const bare = scenes.filter((scene) => scene.shots.length === 0).length;
  const missing = shots.filter((shot) => !hasClip(shot)).length;
  const outdated = shots.filter(isOutdated).length;
  return [
    bare > 0 && `${bare}个场景还没有分镜`,
    missing > 0 && `${missing}个镜头还没有视频`,
    outdated > 0 && `${outdated}个镜头换过图片，视频还是旧的`,
  ]
    .filter(Boolean)
    .join("，");
}

export function clipsOf({ scenes }: EpisodeModel): Clip[] {
  return scenes.flatMap((scene) =>
    inOrder(scene.shots).flatMap((shot) => {
      const url = clipOf(shot);
      return url ? [{ url, scene, shot }] : [];
    }),
  );
}

/** The picture of the clip with which the episode's film begins, or would begin. */
export function openingOf(episode: EpisodeModel): string | undefined {
  const clips = clipsOf(episode);
  const [opening = clips[0]?.url] = episode.finalVideoClips;
  const shot = clips.find(({ url }) => url === opening)?.shot;
  return shot && (shot.videoImageUrl || pictureOf(shot));
}

export const inOrder = (shots: readonly ShotModel[]) =>
  shots.toSorted((one, other) => one.shotNumber - other.shotNumber);

export const actionOf = (scene: SceneModel, shot: ShotModel) =>
  shot.videoPrompt || shot.description || scene.description;
