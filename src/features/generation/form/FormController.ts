import { compareStructural, makeAutoObservable, observableRef, reaction } from "mobx";
import { ApiError, messageOf } from "../../../api/ApiError";
import { pointsShortfall } from "../../../api/pointsShortfall";
import { session } from "../../../api/Session";
import type { FormVisit, KeptForm } from "../../../generation/formPages";
import {
  type GenerationModel,
  loadModels,
  type WorkKind,
} from "../../../generation/GenerationModel";
import {
  fitSettings,
  type GenerationJob,
  pictureJob,
  videoJob,
  sendJob,
  priceOf,
  type RunSettings,
} from "../../../generation/GenerationJob";
import { readRecipe, writeRecipe } from "../../../generation/recipe";
import { resultPage } from "../../../generation/resultPage";
import { OneAtATime } from "../../../kernel/OneAtATime";
import { bestEffort } from "../../../kernel/bestEffort";
import { RequestKey } from "../../../kernel/RequestKey";
import { Scope } from "../../../kernel/Scope";
import { Unsent } from "../../../saved/Unsent";
import { ownBalance } from "../../../services/ownBalance";
import { RechargeInsufficientDialog } from "../../../services/payment/RechargeInsufficientDialog";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { FormMedia } from "./FormMedia";

/** Typing pauses often enough. */
const KEEP_AFTER_MS = 300;
const QUOTA_PER_POINT = 100;

const EMPTY: RunSettings = { prompt: "", count: 1, watermark: true };
const toast = (text: string) => CustomSnackBar.showCenterToast(text);

/** What the person wants to have made. The price and the job follow from what the form shows, and from nothing else. */
export class FormController {
  readonly scope = new Scope();
  readonly media: FormMedia;
  models: readonly GenerationModel[] = [];
  modelsState: "loading" | "ready" | "failed" = "loading";
  /** Why the models are missing. */
  modelsFailure: unknown = undefined;
  /** In whole points; none until the server has told what these settings cost. */
  price: number | undefined = undefined;
  /**
   * The id of the chosen model. Until the models are loaded it may be the name that an earlier work has for
   * its model.
   */
  private modelId: string;
  private chosen: RunSettings;
  /** What the form held when it was opened, or when its last run began. */
  private settled: string;
  /** Counts the questions for the price: only the last one's answer holds. */
  #priceTurn = 0;
  readonly #generating = new OneAtATime();
  readonly #key: RequestKey;
  readonly #keep: (visit: FormVisit) => void;
  /** One that begins with something of its own, such as a post's recipe, leaves what is kept alone. */
  readonly #unsent: Unsent | undefined;

  /** `keep` remembers what the form is to open with after a reload. */
  constructor(
    readonly kind: WorkKind,
    readonly visit: FormVisit,
    keep: (visit: FormVisit) => void,
  ) {
    const { kept, recipe, media, original } = visit;
    const earlier = recipe && readRecipe(recipe);
    this.chosen = kept?.settings ?? { ...EMPTY, ...earlier?.settings, postId: original?.postId };
    this.media = new FormMedia(kept?.media ?? media);
    this.modelId = kept?.modelId ?? earlier?.model ?? "";
    this.settled = this.filled;
    this.#key = new RequestKey(kept?.key);
    this.#keep = keep;
    makeAutoObservable<this, "chosen">(this, {
      kind: false,
      visit: false,
      models: observableRef,
      modelsFailure: observableRef,
      chosen: observableRef,
    });
    if (!original && !recipe && !media) this.#unsent = new Unsent(() => `form/${kind}`, this);
  }

  onOpen(): void {
    void this.loadModels();
    this.scope.add(() => this.media.end());
    if (this.#unsent) this.scope.add(this.#unsent.keep());
    bestEffort(this.media.dropLost());
    this.scope.add(
      reaction(
        () => this.job && priceBasisOf(this.job),
        () => {
          this.showPrice(undefined);
          void this.askPrice();
        },
        { equals: compareStructural },
      ),
    );
    this.scope.add(
      reaction(
        () => [this.modelId, this.chosen, this.media.places],
        () => this.keep(),
        { delay: KEEP_AFTER_MS },
      ),
    );
  }

  get model(): GenerationModel | undefined {
    return this.models.find(({ id }) => id === this.modelId);
  }

  /** As the model can carry them out. */
  get settings(): RunSettings {
    return this.model ? fitSettings(this.chosen, this.model) : this.chosen;
  }

  /** A post's recipe holds as it is: there is nothing to choose but the pictures and the sound. */
  get followsOriginal(): boolean {
    return this.visit.original !== undefined;
  }

  get lacksModels(): boolean {
    return !this.model && this.modelsState === "failed";
  }

  /** Until the models are there, the pictures that they usually take have their place already. */
  takes(pictures: "references" | "firstFrame" | "lastFrame"): boolean {
    if (this.model) return this.model[pictures] !== "none";
    const usual = this.kind === "image" ? pictures === "references" : pictures !== "references";
    return usual && !this.followsOriginal;
  }

  get takesAudio(): boolean {
    return this.model !== undefined && this.model.audio !== "none";
  }

  get isGenerating(): boolean {
    return this.#generating.isBusy;
  }

  get isSending(): boolean {
    return this.isGenerating;
  }

  get unsent(): KeptForm | undefined {
    return this.filled === this.settled ? undefined : this.kept;
  }

  resume(kept: KeptForm | undefined): void {
    this.modelId = kept?.modelId ?? this.modelId;
    this.chosen = kept?.settings ?? EMPTY;
    this.media.restore(kept?.media);
    this.#key.kept = kept?.key ?? {};
    if (!kept) this.settle();
  }

  get isKept(): boolean {
    return this.#unsent !== undefined;
  }

  get isEdited(): boolean {
    return this.filled !== this.settled;
  }

  get isBegun(): boolean {
    return this.chosen.prompt !== "" || !this.media.isEmpty;
  }

  async loadModels(): Promise<void> {
    this.enter("loading");
    try {
      const forPost = this.followsOriginal;
      this.takeModels(await loadModels(this.kind, { forPost }));
    } catch (error) {
      this.enter("failed", error);
    }
  }

  choose(changes: Partial<RunSettings>): void {
    this.chosen = { ...this.settings, ...changes };
  }

  /** Another model begins with an empty form. */
  selectModel({ id }: GenerationModel): void {
    this.modelId = id;
    this.media.clear();
    this.choose({ prompt: "" });
  }

  generate(): Promise<void> {
    return this.#generating.run(async () => {
      if (this.modelsState === "failed") {
        // The server tells only members what it offers.
        if (!session.requireLogin()) return;
        await this.loadModels();
      }
      const problem = this.problem;
      if (problem) return toast(problem);
      if (!session.requireLogin()) return;
      if (!(await this.media.sendMissing())) return toast("有素材上传失败，请重试或删除");
      const changed = this.problem;
      if (changed) return toast(changed);
      await this.place(this.job!);
    });
  }

  private get job(): GenerationJob | undefined {
    if (!this.model) return undefined;
    const build = this.kind === "image" ? pictureJob : videoJob;
    return build(
      this.model,
      { ...this.chosen, prompt: this.chosen.prompt.trim() },
      this.media.urls,
    );
  }

  private get problem(): string | undefined {
    const { model, media, settings, kind, modelsState } = this;
    if (modelsState === "loading" && !model) return "模型加载中，请稍候";
    // The form that follows a post has no chooser to send anybody to.
    if (!model) return this.followsOriginal ? "模型加载失败，请稍后重试" : "请选择模型";
    if (!settings.prompt.trim() && !settings.scene)
      return kind === "image" ? "请输入风格描述" : "请输入创意描述";
    return media.problemFor(model);
  }

  private async place(job: GenerationJob): Promise<void> {
    try {
      const once = this.#key.for(job);
      // Whoever loads the app anew before the answer comes, and taps again, pays for one run.
      this.keep();
      const taskNumber = await sendJob(job, once);
      // From here on, another tap means another run, also after a reload.
      this.#key.renew();
      this.media.release();
      this.settle();
      this.keep();
      void ownBalance.refresh();
      if (this.scope.ended) return;
      void resultPage.open({
        kind: this.kind,
        taskNumber,
        prompt: job.run.prompt,
        recipe: writeRecipe(job),
        generationType: this.kind === "image" ? "scene_painting" : "scene_video",
      });
    } catch (error) {
      if (this.scope.ended) return;
      if (isGone(error)) this.media.release();
      if (pointsShortfall(error)) await RechargeInsufficientDialog.show();
      else toast(messageOf(error) || "生成失败");
    }
  }

  /** It changes with the settings, and when a membership begins or its allowance ends. */
  async askPrice(): Promise<void> {
    const { job } = this;
    const turn = ++this.#priceTurn;
    const cost = job && (await priceOf(job).catch(() => undefined));
    if (cost !== undefined && turn === this.#priceTurn)
      this.showPrice(Math.floor(cost / QUOTA_PER_POINT));
  }

  private get kept(): KeptForm {
    const { modelId, chosen: settings, media } = this;
    return { modelId, settings, media: media.places, key: this.#key.kept };
  }

  private get filled(): string {
    return JSON.stringify([this.chosen, this.media.places]);
  }

  private settle(): void {
    this.settled = this.filled;
  }

  private keep(): void {
    // What is kept for all tabs may have been sent by another one before a reload.
    const isShared = this.#unsent && this.unsent;
    this.#keep({ ...this.visit, kept: isShared ? undefined : this.kept });
  }

  private takeModels(models: readonly GenerationModel[]): void {
    const found = models.find(({ id, wireName }) => [id, wireName].includes(this.modelId));
    this.models = models;
    this.modelId = (found ?? models[0])?.id ?? "";
    this.media.limitReferences(this.model?.mostReferences ?? Infinity);
    this.enter(models.length > 0 ? "ready" : "failed");
  }

  private enter(state: FormController["modelsState"], failure?: unknown): void {
    this.modelsState = state;
    this.modelsFailure = failure;
  }

  private showPrice(price: number | undefined): void {
    this.price = price;
  }
}

/** Whether the server no longer has the uploads: an earlier run has used them up, and its answer was lost. */
const isGone = (error: unknown) => error instanceof ApiError && error.status === 410;

function priceBasisOf({ kind, run }: GenerationJob) {
  return kind === "image" ? [run.model, run.taskCount] : [run.model, run.duration, run.resolution];
}
