/*
 * Turns requests to plan, paint, film and join into wishes for Production, after asking about what
 * they would overwrite. Such a method builds its wishes, passes them to #confirmLosses and, if
 * that returns an agreed set, hands both to #start, which reports a failure as a toast.
 * choosePicture, describePicture and castFace edit the script themselves: they catch up with the
 * stored work, change it and then save. The scene and shot arguments may be older than the script,
 * so edits to a shot look it up again first.
 */
import { messageOf } from "../../api/ApiError";
import type { EpisodeModel } from "../../api/scripts/EpisodeModel";
import type { SceneModel } from "../../api/scripts/SceneModel";
import type { ShotModel } from "../../api/scripts/ShotModel";
import { saveSelectedImage } from "../../api/shots";
import { OneAtATime } from "../../kernel/OneAtATime";
import { changePart } from "../../scripts/changePart";
import { type Belongings, describeLosses, lossesBetween } from "../../scripts/losses";
import { markPrompt } from "../../scripts/promptsByHand";
import { keepWords, merge } from "../../scripts/merge";
import { ActionSheet } from "../../ui/ActionSheet";
import { confirm } from "../../ui/confirm";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import type { Question } from "../../ui/QuestionDialog";
import { askToFilm } from "./clips/askToFilm";
import { changeShot, findShot, type ShotPlace, storyOf } from "./jobs/changeShot";
import { type Batch, clearFor } from "./jobs/Job";
import { FAILURES, type Production } from "./jobs/Production";
import { placeOf, shotPlace, type ShotWish, type Wish } from "./jobs/Wish";
import { askForPrompt } from "./shots/PromptDialog";
import {
  clipsOf,
  describeGaps,
  hasOddPicture,
  hasOtherRatio,
  hasPicture,
  lacksClip,
  type Take,
} from "./shotRules";

/**
 * The texts of these questions are only the first part of what is shown: #confirmLosses adds a
 * line that names the losses.
 */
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

/**
 * Used by #questionBefore when no picture has to be made again before the clip.
 */
const CLIP_AGAIN = {
  title: "确认重新生成视频",
  text: "重新生成将会替换当前镜头的视频，可能产生不同的结果。确定要继续吗？",
};
/**
 * Used by join when describeGaps has nothing to tell.
 */
const FILM_AGAIN = { title: "确认重新拼接", text: "重新拼接将会替换当前的成片。" };

/** The ids of batches. */
export const PLANNING = "shots";
export const FILMING = "clips";
/**
 * Contains the scene's id, so each scene has its own painting batch, while planning and filming
 * have one id each.
 */
export const paintingOf = (scene: SceneModel) => `pictures ${scene.id}`;

export class Director {
  readonly production: Production;
  /**
   * A function and not a string, because the person can change the ratio while the director lives.
   */
  readonly #ratio: () => string;
  readonly #asking = new OneAtATime();

  constructor(production: Production, ratio: () => string) {
    this.production = production;
    this.#ratio = ratio;
  }

  /**
   * Read through the production each time, so that code after a catchUp or a change sees the
   * present script.
   */
  get script() {
    return this.production.work.script;
  }

  /**
   * A shot has one place for its picture and another for its clip, so both are looked up. A scene
   * without shots gives false.
   */
  isShooting({ id, shots }: SceneModel): boolean {
    return shots.some(({ shotNumber }) =>
      (["picture", "clip"] as const).some((kind) =>
        this.production.isMaking(shotPlace(kind, id, shotNumber)),
      ),
    );
  }

  /**
   * Builds the same kind of wish as planScene, so that both lead to the same place.
   */
  isPlanning({ id }: SceneModel): boolean {
    return this.production.isMaking(placeOf({ kind: "shots", sceneId: id }));
  }

  async planScene(scene: SceneModel): Promise<void> {
    const wishes: Wish[] = [{ kind: "shots", sceneId: scene.id }];
    const agreed = await this.#confirmLosses(wishes, SHOTS_AGAIN);
    // An agreed set may be empty, when nothing gets lost, and still counts as a yes. Only
    // undefined means that the person declined.
    if (agreed) await this.#start(wishes, agreed);
  }

  /**
   * Plans just the scenes without shots as long as there are some, otherwise all of them again.
   * With five scenes of which two are bare, two wishes go out; with none bare, five.
   */
  async planEpisode({ title, scenes }: EpisodeModel): Promise<void> {
    const bare = scenes.filter(({ shots }) => shots.length === 0);
    const wishes = (bare.length > 0 ? bare : scenes).map(({ id }): Wish => ({
      kind: "shots",
      sceneId: id,
    }));
    const agreed = await this.#confirmLosses(wishes, SHOTS_AGAIN);
    if (!agreed) return;
    const batch = {
      id: PLANNING,
      kind: "shots",
      title: `正在生成 ${title} 分镜头...`,
      size: wishes.length,
      success: `✅ 分集"${title}"所有场景分镜头已生成完成`,
      partly: `⚠️ 分集"${title}"分镜头生成完成`,
    } as const;
    await this.#start(wishes, agreed, batch, "生成分集分镜头失败");
  }

  async paint(scene: SceneModel, shot: ShotModel): Promise<void> {
    const wishes = [this.#wish("picture", { scene, shot })];
    const agreed = await this.#confirmLosses(wishes, PICTURE_AGAIN);
    if (agreed) await this.#start(wishes, agreed);
  }

  async paintScene(scene: SceneModel): Promise<void> {
    const bare = scene.shots.filter((shot) => !hasPicture(shot));
    // When no shot lacks a picture, this is a repeat: all shots are painted again and both closing
    // messages say 重新.
    const isAgain = bare.length === 0;
    const again = isAgain ? "重新" : "";
    const shots = isAgain ? scene.shots : bare;
    const wishes = shots.map((shot) => this.#wish("picture", { scene, shot }));
    const agreed = await this.#confirmLosses(wishes, PICTURES_AGAIN);
    if (!agreed) return;
    await this.#start(wishes, agreed, {
      id: paintingOf(scene),
      kind: "picture",
      title: "生成图片中...",
      size: scene.shots.length,
      success: `✅ 场景所有镜头图片已${again}生成完成`,
      partly: `⚠️ 场景图片${again}生成完成`,
    });
  }

  async choosePicture(scene: SceneModel, shot: ShotModel, selectedImageUrl: string): Promise<void> {
    // Another device may have replaced the pictures or the whole scene.
    await this.production.work.catchUp();
    const current = this.#find(scene, shot);
    // This also holds when the shot is gone or tells another story, since current is then
    // undefined. Nothing has been changed at this point.
    if (!current?.generatedImages.includes(selectedImageUrl))
      return CustomSnackBar.showCenterToast("图片已更新，请重新选择");
    this.#change(scene, shot, { selectedImageUrl });
    // A failure here is ignored so that the save below still runs; the script already contains the
    // choice.
    await saveSelectedImage(scene.id, shot.shotNumber, selectedImageUrl).catch(() => {});
    await this.production.work.save();
  }

  async describePicture(scene: SceneModel, shot: ShotModel, typed?: string): Promise<void> {
    // The former prompt is the common base of the merge below: what the person started from,
    // before either side changed it.
    const { shotNumber, imagePrompt: former } = shot;
    const prompt = await askForPrompt(shot, typed);
    // Only undefined ends it here; an emptied prompt is a valid answer and goes on.
    if (prompt === undefined) return;
    await this.production.work.catchUp();
    const current = this.#find(scene, shot);
    if (!current) {
      // Looks by scene and number alone, without the story that #placeOf adds. This tells a shot
      // with new content from one that was deleted.
      const next = findShot(this.script, { sceneId: scene.id, shotNumber });
      CustomSnackBar.showCenterToast(next ? "镜头内容已更新，请核对提示词" : "该镜头已被删除");
      // Opens the dialog again for the new shot with the text already typed, so the person's work
      // is not lost. Without a next shot it ends here.
      return next && this.describePicture(scene, next, prompt);
    }
    // Merges the prompt with what another device may have written meanwhile.
    const joined = merge(former, prompt, current.imagePrompt, keepWords, "image_prompt");
    this.#change(scene, shot, { imagePrompt: String(joined) });
    this.production.work.change((script) => markPrompt(script, scene, shot));
    await this.production.work.save();
  }

  /**
   * Makes one wish, or two if the picture has another ratio: the new picture and then the clip.
   */
  async film(scene: SceneModel, shot: ShotModel): Promise<void> {
    const takes = [{ scene, shot }];
    const wishes = this.#clipWishes(takes);
    const agreed = await this.#confirmLosses(wishes, this.#questionBefore(takes));
    if (agreed) await this.#start(wishes, agreed);
  }

  async filmAll(episode: EpisodeModel): Promise<void> {
    const here = this.#missingClips([episode]);
    const everywhere = this.#missingClips(this.script.episodes);
    if (everywhere.length === 0)
      return CustomSnackBar.showCenterToast("没有可用的分镜需要生成视频");
    // Equal counts mean that no other episode lacks a clip, so there is nothing to choose. With 3
    // here and 8 in all, both choices appear; with 0 here, the filter leaves only the second.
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
    // Nothing is filmed if the sheet is closed without a choice.
    if (takes) await this.#filmTogether(takes);
  }

  async previewClip(scene: SceneModel, shot: ShotModel): Promise<void> {
    if (await askToFilm(scene, shot, this.#ratio())) await this.film(scene, shot);
  }

  async join(episode: EpisodeModel): Promise<void> {
    const clips = clipsOf(episode);
    if (clips.length === 0) return CustomSnackBar.showCenterToast("该分集没有可用的视频进行拼接");
    if (clips.length === 1) return CustomSnackBar.showCenterToast("至少需要2个视频才能进行拼接");
    // Clips without a known ratio add nothing to the set, so they cannot cause a mismatch by
    // themselves.
    const ratios = new Set(clips.flatMap(({ shot }) => shot.videoRatio ?? []));
    // This path only makes clips again. It wishes for no film, so joining has to be asked for once
    // more afterwards.
    if (ratios.size > 1) return this.#filmInRatio(clips);

    const gaps = describeGaps(episode);
    const question = { title: "仍要拼接吗？", text: `${gaps}。`, confirmLabel: "仍要拼接" };
    const wishes: Wish[] = [{ kind: "film", episodeId: episode.id }];
    // Without an earlier film, the gaps are asked about here. With one, the same question goes to
    // #confirmLosses below, so that the person is not asked twice.
    if (!episode.finalVideoUrl && gaps && !(await confirm(question))) return;
    const agreed = await this.#confirmLosses(wishes, gaps ? question : FILM_AGAIN);
    if (agreed) await this.#start(wishes, agreed);
  }

  async castFace(characterId: string, faceId: string): Promise<void> {
    // Catching up first puts the new face into the latest script and not into an older one.
    await this.production.work.catchUp();
    this.production.work.change((script) => changePart(script, characterId, { faceId }));
    await this.production.work.save();
  }

  async #filmInRatio(clips: readonly Take[]): Promise<void> {
    const ratio = this.#ratio();
    const odd = clips.filter(({ shot }) => hasOtherRatio(shot, ratio));
    // This question replaces the one from #questionBefore, so its text has to mention the
    // repainting itself.
    await this.#filmTogether(odd, {
      title: "画面比例不一致",
      text: `${odd.length}个镜头的视频不是${ratio}，比例不同的视频无法拼接。要重新生成它们吗？${this.#describeRepainting(odd)}`,
      confirmLabel: "重新生成",
    });
  }

  async #filmTogether(takes: readonly Take[], question?: Question): Promise<void> {
    const wishes = this.#clipWishes(takes);
    const agreed = await this.#confirmLosses(wishes, question ?? this.#questionBefore(takes));
    if (!agreed) return;
    // The size counts clips and not wishes. Four takes of which one needs a new picture give five
    // wishes but a size of 4.
    const batch = {
      id: FILMING,
      kind: "clip",
      title: "正在生成视频...",
      size: takes.length,
      success: "所有视频生成完成",
      partly: "⚠️ 视频生成完成",
    } as const;
    await this.#start(wishes, agreed, batch, "批量生成视频失败");
  }

  /**
   * The wishes must not be empty unless a problem text is given, since the default reads the kind
   * of the last wish.
   */
  async #start(
    wishes: readonly Wish[],
    agreed: Belongings,
    batch?: Batch,
    problem = FAILURES[wishes.at(-1)!.kind],
  ): Promise<void> {
    const isTaken = this.production.ask(wishes, agreed, batch);
    // A rejection ends here as a toast, so callers go on as usual and cannot tell from the result
    // that it failed.
    await isTaken.catch((error: unknown) =>
      CustomSnackBar.showCenterToast(`${problem}：${messageOf(error)}`),
    );
  }

  #questionBefore(takes: readonly Take[]): Question {
    const text = this.#describeRepainting(takes);
    return text ? { title: "先重新生成图片？", text, confirmLabel: "重新生成" } : CLIP_AGAIN;
  }

  /**
   * Returns an empty text when no picture has to be made again. #questionBefore takes that as a
   * sign to ask the plain question, and #filmInRatio simply appends it.
   */
  #describeRepainting(takes: readonly Take[]): string {
    const { length } = this.#oddlyPainted(takes);
    if (length === 0) return "";
    return `${length}个镜头的图片不是${this.#ratio()}，直接生成视频会裁掉画面。这些图片会先按新比例重新生成，替换现有图片，需要多等一会儿，不消耗积分。`;
  }

  #oddlyPainted(takes: readonly Take[]): readonly Take[] {
    return takes.filter(({ shot }) => hasOddPicture(shot, this.#ratio()));
  }

  /** Pictures with another ratio must be made again first. */
  #clipWishes(takes: readonly Take[]): readonly Wish[] {
    // Pictures come before clips. The clip at the end also makes #start choose the failure text
    // for clips when it gets none.
    return [
      ...this.#oddlyPainted(takes).map((take) => this.#wish("picture", take)),
      ...takes.map((take) => this.#wish("clip", take)),
    ];
  }

  /**
   * The ratio is fixed at this moment; a later change of the setting does not alter a wish already
   * made.
   */
  #wish(kind: ShotWish["kind"], { scene, shot }: Take): ShotWish {
    return { kind, sceneId: scene.id, shotNumber: shot.shotNumber, ratio: this.#ratio() };
  }

  /**
   * Leaves out scenes that are being planned, because their present shots are about to be
   * replaced.
   */
  #missingClips(episodes: readonly EpisodeModel[]): Take[] {
    return episodes
      .flatMap(({ scenes }) => scenes)
      .filter((scene) => !this.isPlanning(scene))
      .flatMap((scene) => scene.shots.filter(lacksClip).map((shot) => ({ scene, shot })));
  }

  /** Returns what the person has agreed to lose. */
  async #confirmLosses(
    wishes: readonly Wish[],
    question: Question,
  ): Promise<Belongings | undefined> {
    // Applies each wish in turn to the script as a trial, without storing the result, and compares
    // it with the present script. It is a function because it runs again after catchUp.
    const losses = () => lossesBetween(this.script, wishes.reduce(clearFor, this.script));
    const known = losses();
    // With nothing to lose, there is neither a question nor a wait for catchUp.
    if (known.size === 0) return known;
    return this.#asking.run(async () => {
      await this.production.work.catchUp();
      // Counted again, since the script may have changed meanwhile. The person agrees to this set,
      // not to the earlier one, and if it has become empty no question appears.
      const found = losses();
      const text = `${question.text}\n会失去 ${describeLosses(found)}。`;
      return found.size === 0 || (await confirm({ ...question, text })) ? found : undefined;
    });
  }

  /**
   * Gives undefined when the script no longer has this shot with the same story.
   */
  #find(scene: SceneModel, shot: ShotModel): ShotModel | undefined {
    return findShot(this.script, this.#placeOf(scene, shot));
  }

  #change(scene: SceneModel, shot: ShotModel, changes: Partial<ShotModel>): void {
    // The place is worked out before the change, from the script as it is now.
    const place = this.#placeOf(scene, shot);
    this.production.work.change((script) => changeShot(script, place, changes));
  }

  /** Identifies the shot that the person saw. After a new plan, another shot may have its number. */
  #placeOf({ id }: SceneModel, shot: ShotModel): ShotPlace {
    return { sceneId: id, shotNumber: shot.shotNumber, about: storyOf(this.script, shot) };
  }
}
