import { messageOf } from "../../api/ApiError";
import type { EpisodeModel } from "../../api/scripts/EpisodeModel";
import type { SceneModel } from "../../api/scripts/SceneModel";
import type { ShotModel } from "../../api/scripts/ShotModel";
import { saveSelectedImage } from "../../api/shots";
import { bestEffort } from "../../kernel/bestEffort";
import { changePart } from "../../scripts/changePart";
import { ActionSheet } from "../../ui/ActionSheet";
import { confirm } from "../../ui/confirm";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { askToFilm } from "./clips/askToFilm";
import { changeShot } from "./orders/changeShot";
import type { Production } from "./orders/Production";
import { shotPlace, type ShotWish, type Wish } from "./orders/Wish";
import {
  clipsOf,
  describeClip,
  describeGaps,
  hasOddPicture,
  hasOtherRatio,
  hasPicture,
  lacksClip,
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

interface Take {
  readonly scene: SceneModel;
  readonly shot: ShotModel;
}

/** One at a time: each makes the person wait for all before it. */
export const PLANNING = "shots";
export const FILMING = "clips";
export const paintingOf = (scene: SceneModel) => `pictures ${scene.id}`;

const tell = (problem: string) => (error: unknown) =>
  CustomSnackBar.showCenterToast(`${problem}：${messageOf(error)}`);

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
    const ordered = this.production.order(wishes, {
      id: PLANNING,
      kind: "shots",
      title: `正在生成 ${title} 分镜头...`,
      size: wishes.length,
      success: `✅ 分集"${title}"所有场景分镜头已生成完成`,
      partly: `⚠️ 分集"${title}"分镜头生成完成`,
    });
    await ordered.catch(tell("生成分集分镜头失败"));
  }

  async paint(scene: SceneModel, shot: ShotModel): Promise<void> {
    if (hasPicture(shot) && !(await confirm(PICTURE_AGAIN))) return;
    await this.production.order([this.#wish("picture", { scene, shot })]);
  }

  async paintScene(scene: SceneModel): Promise<void> {
    const bare = scene.shots.filter((shot) => !hasPicture(shot));
    const isAgain = bare.length === 0;
    if (isAgain && !(await confirm(PICTURES_AGAIN))) return;
    const again = isAgain ? "重新" : "";
    const shots = isAgain ? scene.shots : bare;
    const wishes = shots.map((shot) => this.#wish("picture", { scene, shot }));
    await this.production.order(wishes, {
      id: paintingOf(scene),
      kind: "picture",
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
    const takes = [{ scene, shot }];
    if (await this.#agreesToRepaint(takes)) await this.production.order(this.#clipWishes(takes));
  }

  /** Makes the clips that are missing: of this episode, or of all if the person wants that. */
  async filmAll(episode: EpisodeModel): Promise<void> {
    const here = this.#missingClips([episode]);
    const everywhere = this.#missingClips(this.script.episodes);
    if (everywhere.length === 0)
      return CustomSnackBar.showCenterToast("没有可用的分镜需要生成视频");
    const takes =
      here.length === everywhere.length
        ? here
        : await ActionSheet.show(
            [
              { label: `本集（${here.length}个分镜）`, value: here },
              { label: `全部剧集（${everywhere.length}个分镜）`, value: everywhere },
            ].filter(({ value }) => value.length > 0),
            "批量生成视频",
          );
    if (takes && (await this.#agreesToRepaint(takes))) await this.#filmTogether(takes);
  }

  /** Shows what a clip will be made from, before it is paid. */
  async previewClip(scene: SceneModel, shot: ShotModel): Promise<void> {
    if (await askToFilm(describeClip(scene, shot, this.#ratio()))) await this.film(scene, shot);
  }

  async join(episode: EpisodeModel): Promise<void> {
    const clips = clipsOf(episode);
    if (clips.length === 0) return CustomSnackBar.showCenterToast("该分集没有可用的视频进行拼接");
    if (clips.length === 1) return CustomSnackBar.showCenterToast("至少需要2个视频才能进行拼接");
    const ratios = new Set(clips.flatMap(({ shot }) => shot.videoRatio ?? []));
    if (ratios.size > 1) return this.#filmInRatio(clips);

    const gaps = describeGaps(episode);
    const question = { title: "仍要拼接吗？", text: `${gaps}。`, confirmLabel: "仍要拼接" };
    if (gaps && !(await confirm(question))) return;
    await this.production.order([{ kind: "film", episodeId: episode.id }]);
  }

  /** Pictures of the character keep this face from now on. */
  castFace(characterId: string, faceId: string): void {
    this.production.work.change((script) => changePart(script, characterId, { faceId }));
    void this.production.work.save();
  }

  /** Only clips of one shape can be joined. */
  async #filmInRatio(clips: readonly Take[]): Promise<void> {
    const ratio = this.#ratio();
    const odd = clips.filter(({ shot }) => hasOtherRatio(shot, ratio));
    const isWanted = await confirm({
      title: "画面比例不一致",
      text: `${odd.length}个镜头的视频不是${ratio}，比例不同的视频无法拼接。要重新生成它们吗？${this.#describeRepainting(odd)}`,
      confirmLabel: "重新生成",
    });
    if (isWanted) await this.#filmTogether(odd);
  }

  async #filmTogether(takes: readonly Take[]): Promise<void> {
    const ordered = this.production.order(this.#clipWishes(takes), {
      id: FILMING,
      kind: "clip",
      title: "正在生成视频...",
      size: takes.length,
      success: "所有视频生成完成",
      partly: "⚠️ 视频生成完成",
    });
    await ordered.catch(tell("批量生成视频失败"));
  }

  /** Says before anything is made what a picture of another shape costs. */
  async #agreesToRepaint(takes: readonly Take[]): Promise<boolean> {
    const text = this.#describeRepainting(takes);
    if (!text) return true;
    return confirm({ title: "先重新生成图片？", text, confirmLabel: "重新生成" });
  }

  #describeRepainting(takes: readonly Take[]): string {
    const { length } = this.#oddlyPainted(takes);
    if (length === 0) return "";
    return `${length}个镜头的图片不是${this.#ratio()}，直接生成视频会裁掉画面。这些图片会先按新比例重新生成，替换现有图片，需要多等一会儿，不消耗积分。`;
  }

  #oddlyPainted(takes: readonly Take[]): readonly Take[] {
    return takes.filter(({ shot }) => hasOddPicture(shot, this.#ratio()));
  }

  /** With the pictures that they need first. */
  #clipWishes(takes: readonly Take[]): readonly Wish[] {
    return [
      ...this.#oddlyPainted(takes).map((take) => this.#wish("picture", take)),
      ...takes.map((take) => this.#wish("clip", take)),
    ];
  }

  #wish(kind: ShotWish["kind"], { scene, shot }: Take): ShotWish {
    return { kind, sceneId: scene.id, shotNumber: shot.shotNumber, ratio: this.#ratio() };
  }

  #missingClips(episodes: readonly EpisodeModel[]): Take[] {
    return episodes
      .flatMap(({ scenes }) => scenes)
      .flatMap((scene) => scene.shots.filter(lacksClip).map((shot) => ({ scene, shot })));
  }

  #change(place: { sceneId: string; shotNumber: number }, changes: Partial<ShotModel>): void {
    this.production.work.change((script) => changeShot(script, place, changes));
  }
}
