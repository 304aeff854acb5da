/*
 * Brings one visit from its request to finished works, and then saves, publishes or reopens them.
 * `onOpen` stores the visit and, if there is neither a work nor a refusal yet, starts `follow`,
 * which waits for the works and ends in `show` or `fail`. What the page displays derives from
 * `works`, `failure` and `run`. Each ending that must survive a reload goes through `#keep`, so
 * that a reload doesn't ask for the same generation again. The scope's signal ends waiting and
 * downloads when the page closes.
 */
import { makeAutoObservable, observableRef } from "mobx";
import { isPassing, messageOf } from "../../../api/ApiError";
import type { GenerationResult } from "../../../api/generation";
import { formPages } from "../../../generation/formPages";
import { shapeOf } from "../../../generation/GenerationModel";
import { GenerationRun } from "../../../generation/GenerationRun";
import { sendOneShot } from "../../../generation/oneShot";
import { findMedia } from "../../../generation/findMedia";
import { readRecipe, sharedRecipe, withPrompt } from "../../../generation/recipe";
import type { ResultVisit } from "../../../generation/resultPage";
import { bestEffort } from "../../../kernel/bestEffort";
import { now } from "../../../kernel/clock";
import { OneAtATime } from "../../../kernel/OneAtATime";
import { Scope } from "../../../kernel/Scope";
import { fetchFile } from "../../../media/downloadFile";
import { saveAllToDevice } from "../../../media/saveToDevice";
import { endingOfAddress } from "../../../media/endingOfAddress";
import { precacheImages } from "../../../media/precacheImages";
import { editorPage } from "../../../posts/publish/editorPage";
import { ownCopies } from "../../../upload/ownCopies";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";

const toast = (text: string) => CustomSnackBar.showCenterToast(text);

export class ResultController {
  readonly scope = new Scope();
  works: readonly GenerationResult[];
  index = 0;
  /** From 0 to 1. */
  saved = 0;
  /**
   * `undefined` means that nothing has failed; `isWaiting` relies on that.
   */
  failure: unknown = undefined;
  /**
   * Set as soon as there is a task to follow. Later tries reuse it, so they don't send the request
   * again.
   */
  private run: GenerationRun | undefined = undefined;
  readonly #saving = new OneAtATime();
  readonly #keep: (visit: ResultVisit) => void;

  /** `keep` stores what the page opens with after a reload. */
  constructor(
    readonly visit: ResultVisit,
    keep: (visit: ResultVisit) => void,
  ) {
    this.works = visit.works ?? [];
    // A kept refusal opens as a failure, so `onOpen` doesn't start the generation anew.
    this.failure = visit.refusal && new Error(visit.refusal);
    this.#keep = keep;
    // These values are replaced as a whole, so only the references are observed. `visit` doesn't
    // change at all.
    makeAutoObservable<this, "run">(this, {
      visit: false,
      works: observableRef,
      run: observableRef,
      failure: observableRef,
    });
  }

  onOpen(): void {
    // Stored before anything is sent, so that a reload in the meantime opens the same visit with
    // the same `once`.
    this.#keep(this.visit);
    if (this.isWaiting) void this.follow();
  }

  get isVideo(): boolean {
    return this.visit.kind === "video";
  }

  /** The shape that the work should have, as its width divided by its height. */
  get requestedShape(): number | undefined {
    const { ratio } = readRecipe(this.visit.recipe).settings;
    const [width, height] = shapeOf(ratio).split(":").map(Number);
    return width && height ? width / height : undefined;
  }

  get isWaiting(): boolean {
    return this.works.length === 0 && this.failure === undefined;
  }

  get isRefunded(): boolean {
    return this.run?.isRefunded ?? false;
  }

  /**
   * True if trying again is pointless. Once there is a run, its state decides; before that, any
   * failure that isn't passing does.
   */
  get isOver(): boolean {
    if (this.run) return this.run.isRefunded || this.run.isUnknown;
    return this.failure !== undefined && !isPassing(this.failure);
  }

  get isSaving(): boolean {
    return this.#saving.isBusy;
  }

  /**
   * Also serves as the retry: clearing the failure makes `isWaiting` true again, so the page
   * returns to its waiting state.
   */
  async follow(): Promise<void> {
    this.fail(undefined);
    try {
      const works = await this.awaitWorks();
      // Gives the pictures some time to load, so that they appear complete.
      const pictures = works.map(({ url, thumbnailUrl }) => (this.isVideo ? thumbnailUrl : url));
      await precacheImages(
        pictures.filter((url) => url !== undefined),
        "whole",
      );
      this.show(works);
    } catch (error) {
      // Closing the page aborts the signal, which lands here too; nobody is left to be told.
      if (this.scope.ended) return;
      this.fail(error);
      toast(messageOf(error));
      // Replaces the stored visit only if no retry can help. After a passing failure, a reload
      // still opens the visit that was stored before.
      if (this.visit.oneShot && this.isOver)
        this.#keep({ ...this.visit, refusal: messageOf(error) });
    }
  }

  turnTo(index: number): void {
    this.index = index;
  }

  async save(): Promise<void> {
    if (this.works.length === 0) return toast("没有可保存的内容");
    await this.#saving.run(async () => {
      this.showSaved(0);
      if (this.works.length === 1) await this.saveOne(this.works[0]!);
      else await this.saveAll(this.works);
    });
  }

  /**
   * Reads the first work, so `works` must not be empty.
   */
  async edit(): Promise<void> {
    const { kind, recipe, prompt } = this.visit;
    const { url } = this.works[0]!;
    const media = await findMedia({ kind, url, recipe });
    await formPages[kind].open({ recipe: withPrompt(recipe, prompt), media });
  }

  publish(): void {
    if (this.works.length === 0) return;
    const { prompt, generationType, recipe, isFromAssets = false } = this.visit;
    const urls = this.works.map(({ url }) => url);
    void editorPage.open({
      isSimilarPost: true,
      fromAssets: isFromAssets,
      originalContent: {
        type: this.visit.kind,
        prompt,
        generationType,
        generationParams: { ...sharedRecipe(recipe), generationType },
        images: this.isVideo ? null : urls,
        videos: this.isVideo ? urls : null,
        cover_url: this.works[0]!.thumbnailUrl ?? null,
      },
    });
  }

  private async saveOne({ url }: GenerationResult): Promise<void> {
    toast("开始保存...");
    try {
      const isSaved = await saveAllToDevice([await this.fetch(url, 0, 1)]);
      if (isSaved) toast("保存成功！已保存到相册");
    } catch (error) {
      if (!this.scope.ended) toast(`保存失败：${messageOf(error)}`);
    }
  }

  /**
   * A failed download is counted and doesn't stop the others. If one of four fails, three are
   * saved and the message says 3 and 1.
   */
  private async saveAll(works: readonly GenerationResult[]): Promise<void> {
    toast(`开始保存 ${works.length} 个文件...`);
    const files: File[] = [];
    for (const [index, { url }] of works.entries()) {
      // One after another, so that the progress grows steadily.
      const file = await this.fetch(url, index, works.length).catch(() => undefined);
      if (file) files.push(file);
    }
    // An ended scope makes the remaining downloads fail as well, which mustn't be reported as
    // failures.
    if (this.scope.ended) return;
    const failed = works.length - files.length;
    if (files.length === 0) return toast("保存失败，请稍后重试");
    const isSaved = await saveAllToDevice(files);
    if (isSaved && failed === 0) toast(`全部保存成功！共保存 ${files.length} 个文件到相册`);
    else if (isSaved) toast(`保存完成！成功 ${files.length} 个，失败 ${failed} 个`);
    else if (failed > 0) toast(`${failed} 个文件下载失败`);
  }

  private async fetch(url: string, index: number, count: number): Promise<File> {
    const ending = endingOfAddress(url, this.isVideo ? ".mp4" : ".jpg");
    // The index keeps names apart when several files get the same time.
    const name = `ai_${this.visit.kind}_${now()}${count > 1 ? `_${index}` : ""}${ending}`;
    const content = await fetchFile(url, {
      signal: this.scope.signal,
      // Halfway through the third of four files, this is (2 + 0.5) / 4 = 0.625.
      onProgress: (share) => this.showSaved((index + share) / count),
    });
    return new File([content], name, { type: content.type });
  }

  private async awaitWorks(): Promise<readonly GenerationResult[]> {
    const { oneShot, taskNumber } = this.visit;
    // Sends the request on the first try only. The answer holds either finished works or the
    // number of a task to follow.
    const outcome = oneShot && !this.run ? await sendOneShot(oneShot) : undefined;
    if (outcome?.works.length) return outcome.works;
    const { signal } = this.scope;
    // Has to be read before `runOf`, which creates the run.
    const wasAwaited = this.run !== undefined;
    const run = this.runOf(outcome?.taskNumber ?? taskNumber);
    await (wasAwaited && this.isVideo ? run.lookAgain(signal) : run.follow(signal));
    // Keeps the works of a closed page from being shown; `follow` then sees that the scope has
    // ended.
    signal.throwIfAborted();
    if (run.state === "failed") throw new Error(run.failure);
    return run.results;
  }

  private runOf(taskNumber: string | undefined): GenerationRun {
    if (!this.run && !taskNumber) throw new Error("没有可显示的内容");
    return (this.run ??= new GenerationRun(this.visit.kind, taskNumber!));
  }

  /**
   * Stores the visit without its `oneShot` but with the works, so that a reload shows them instead
   * of generating again.
   */
  private show(works: readonly GenerationResult[]): void {
    const { oneShot, ...visit } = this.visit;
    this.works = works;
    this.#keep({ ...visit, works });
    // Links each work to the copies of the pictures it was made from. The works are shown even if
    // this fails.
    if (oneShot?.pictures.length)
      for (const { url } of works) bestEffort(ownCopies.noteFor(url, oneShot.pictures));
  }

  /**
   * A method of its own, because MobX doesn't count the code after an `await` as part of an
   * action. The same holds for `show` and `showSaved`.
   */
  private fail(failure: unknown): void {
    this.failure = failure;
  }

  private showSaved(saved: number): void {
    this.saved = saved;
  }
}
