import type { EpisodeModel } from "../../api/scripts/EpisodeModel";
import type { SceneModel } from "../../api/scripts/SceneModel";
import type { ShotModel } from "../../api/scripts/ShotModel";
import { saveSelectedImage } from "../../api/shots";
import { bestEffort } from "../../kernel/bestEffort";
import { changePart } from "../../scripts/changePart";
import { ActionSheet } from "../../ui/ActionSheet";
import { confirm } from "../../ui/confirm";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { changeShot } from "./orders/changeShot";
import { shotPlace, type Wish } from "./orders/Order";
import type { Production } from "./orders/Production";
import { findFaces, loadFaces } from "./faces/faces";
import {
  type Clip,
  clipsOf,
  clipWish,
  describeClip,
  describeGaps,
  hasOtherRatio,
  hasPicture,
  lacksClip,
  pictureWish,
} from "./shotRules";

const SHOTS_AGAIN = {
  title: "确认重新生成分镜",
  text: "重新生成分镜将会覆盖当前所有镜头内容，可能产生不同的结果。确定要继续吗？",
};
const PICTURES_AGAIN = {
  title: "确认重新生成图片",
  text: "重新生成图片将会替换当前所有镜头的图片，可能产生不同的结果。确定要继续吗？",
};
const PICTURE_AGAIN = {
  title: "确认重新生成图片",
  text: "重新生成将会替换当前镜头的图片，可能产生不同的结果。确定要继续吗？",
};

/** One at a time: each makes the person wait for all before it. */
export const PLANNING = "shots";
export const FILMING = "clips";
export const paintingOf = (scene: SceneModel) => `pictures ${scene.id}`;

/** Turns what a person taps into orders and changes of the script. */
export class Director {
  readonly production: Production;
  readonly #ratio: () => string;

  constructor(production: Production, ratio: () => string) {
    this.production = production;
    this.#ratio = ratio;
  }

  get script() {
    return this.production.work.script;
  }

  /** New shots would get what is being made for the old ones. */
  isShooting({ id, shots }: SceneModel): boolean {
    return shots.some(({ shotNumber }) =>
      (["picture", "clip"] as const).some((kind) =>
        this.production.isMaking(shotPlace(kind, id, shotNumber)),
      ),
    );
  }

  async planScene(scene: SceneModel): Promise<void> {
    if (scene.shots.length > 0 && !(await confirm(SHOTS_AGAIN))) return;
    await this.production.order([{ kind: "shots", sceneId: scene.id }]);
  }

  /** Scenes that have their shots keep them, unless all have. */
  async planEpisode({ title, scenes }: EpisodeModel): Promise<void> {
    const bare = scenes.filter(({ shots }) => shots.length === 0);
    if (bare.length === 0 && !(await confirm(SHOTS_AGAIN))) return;
    const wishes = (bare.length > 0 ? bare : scenes).map(({ id }): Wish => ({
      kind: "shots",
      sceneId: id,
    }));
    await this.production.order(wishes, {
      id: PLANNING,
      title: `正在生成 ${title} 分镜头...`,
      size: wishes.length,
      success: `✅ 分集"${title}"所有场景分镜头已生成完成`,
      partly: `⚠️ 分集"${title}"分镜头生成完成`,
    });
  }

  async paint(scene: SceneModel, shot: ShotModel): Promise<void> {
    if (hasPicture(shot) && !(await confirm(PICTURE_AGAIN))) return;
    await this.production.order(await this.#pictureWishes(scene, [shot]));
  }

  async paintScene(scene: SceneModel): Promise<void> {
    const bare = scene.shots.filter((shot) => !hasPicture(shot));
    const isAgain = bare.length === 0;
    if (isAgain && !(await confirm(PICTURES_AGAIN))) return;
    const again = isAgain ? "重新" : "";
    await this.production.order(await this.#pictureWishes(scene, isAgain ? scene.shots : bare), {
      id: paintingOf(scene),
      title: "生成图片中...",
      size: scene.shots.length,
      success: `✅ 场景所有镜头图片已${again}生成完成`,
      partly: `⚠️ 场景图片${again}生成完成`,
    });
  }

  choosePicture(scene: SceneModel, { shotNumber }: ShotModel, selectedImageUrl: string): void {
    const place = { sceneId: scene.id, shotNumber };
    this.#change(place, { selectedImageUrl });
    bestEffort(saveSelectedImage(scene.id, shotNumber, selectedImageUrl));
  }

  describePicture(scene: SceneModel, { shotNumber }: ShotModel, imagePrompt: string): void {
    this.#change({ sceneId: scene.id, shotNumber }, { imagePrompt });
    void this.production.work.save();
  }

  async film(scene: SceneModel, shot: ShotModel): Promise<void> {
    await this.production.order([clipWish(scene, shot, this.#ratio())]);
  }

  /** Makes the clips that are missing: of this episode, or of all if the person wants that. */
  async filmAll(episode: EpisodeModel): Promise<void> {
    const here = this.#missingClips([episode]);
    const everywhere = this.#missingClips(this.script.episodes);
    if (everywhere.length === 0)
      return CustomSnackBar.showCenterToast("没有可用的分镜需要生成视频");
    const wishes =
      here.length === everywhere.length
        ? here
        : await ActionSheet.show(
            [
              { label: `本集（${here.length}个分镜）`, value: here },
              { label: `全部剧集（${everywhere.length}个分镜）`, value: everywhere },
            ].filter(({ value }) => value.length > 0),
            "批量生成视频",
          );
    if (wishes) await this.#filmTogether(wishes);
  }

  /** Shows what a clip will be made from, before it is paid. */
  async previewClip(scene: SceneModel, shot: ShotModel): Promise<void> {
    const isWanted = await confirm({
      title: "生成提示词",
      text: describeClip(scene, shot, this.#ratio()),
      cancelLabel: "关闭",
      confirmLabel: "生成视频",
    });
    if (isWanted) await this.film(scene, shot);
  }

  async join(episode: EpisodeModel): Promise<void> {
    const clips = clipsOf(episode);
    const clipUrls = clips.map(({ url }) => url);
    if (clipUrls.length === 0)
      return CustomSnackBar.showCenterToast("该分集没有可用的视频进行拼接");
    if (clipUrls.length === 1) return CustomSnackBar.showCenterToast("至少需要2个视频才能进行拼接");
    const ratios = new Set(clips.flatMap(({ shot }) => shot.videoRatio ?? []));
    if (ratios.size > 1) return this.#filmInRatio(clips);

    const gaps = describeGaps(episode);
    const question = { title: "仍要拼接吗？", text: `${gaps}。`, confirmLabel: "仍要拼接" };
    if (gaps && !(await confirm(question))) return;
    await this.production.order([{ kind: "film", episodeId: episode.id, clipUrls }]);
  }

  /** Pictures of the character keep this face from now on. */
  castFace(characterId: string, faceId: string): void {
    this.production.work.change((script) => changePart(script, characterId, { faceId }));
    void this.production.work.save();
  }

  /** Only clips of one shape can be joined. */
  async #filmInRatio(clips: readonly Clip[]): Promise<void> {
    const ratio = this.#ratio();
    const odd = clips.filter(({ shot }) => hasOtherRatio(shot, ratio));
    const isWanted = await confirm({
      title: "画面比例不一致",
      text: `${odd.length}个镜头的视频不是${ratio}，比例不同的视频无法拼接。要重新生成它们吗？`,
      confirmLabel: "重新生成",
    });
    if (isWanted)
      await this.#filmTogether(odd.map(({ scene, shot }) => clipWish(scene, shot, ratio)));
  }

  async #filmTogether(wishes: readonly Wish[]): Promise<void> {
    await this.production.order(wishes, {
      id: FILMING,
      title: "正在生成视频...",
      size: wishes.length,
      success: "所有视频生成完成",
      partly: "⚠️ 视频生成完成",
    });
  }

  async #pictureWishes(scene: SceneModel, shots: readonly ShotModel[]): Promise<Wish[]> {
    // Without its faces a picture would be paid and of no use.
    if (this.script.characters.some(({ faceId }) => faceId)) await loadFaces().catch(() => {});
    const cast = findFaces(this.script.characters);
    return shots.map((shot) => pictureWish(scene, shot, { cast, ratio: this.#ratio() }));
  }

  #missingClips(episodes: readonly EpisodeModel[]): Wish[] {
    return episodes
      .flatMap(({ scenes }) => scenes)
      .flatMap((scene) =>
        scene.shots.filter(lacksClip).map((shot) => clipWish(scene, shot, this.#ratio())),
      );
  }

  #change(place: { sceneId: string; shotNumber: number }, changes: Partial<ShotModel>): void {
    this.production.work.change((script) => changeShot(script, place, changes));
  }
}
