/*
 * Holds the state of one generation form and turns it into a job that costs points. What was
 * picked is kept raw in `modelId`, `chosen` and `media`; the model, the fitted settings, the job
 * and the first problem are computed from these, so they follow when the models arrive or a choice
 * changes. `onOpen` loads the models and starts the memory and the price watch. `generate` then
 * looks for problems, asks for a login and hands over to `start`, which pays, sends the job and
 * opens the result page.
 */
import { compareStructural, makeAutoObservable, observableRef, reaction } from "mobx";
import {
  ApiError,
  explain,
  isLost,
  messageOf,
  NetworkError,
  NOT_SENT,
  OfflineError,
} from "../../../api/ApiError";
import { lacksPoints } from "../../../api/lacksPoints";
import { session } from "../../../api/Session";
import { FormMemory, type Remembered } from "../../../generation/FormMemory";
import type { FormVisit, KeptForm } from "../../../generation/formPages";
import {
  type GenerationModel,
  loadModels,
  type WorkKind,
} from "../../../generation/GenerationModel";
import {
  fitSettings,
  type GenerationJob,
  mapMedia,
  pictureJob,
  videoJob,
  sendJob,
  priceOf,
  type RunSettings,
} from "../../../generation/GenerationJob";
import { readRecipe, writeRecipe } from "../../../generation/recipe";
import { resultPage } from "../../../generation/resultPage";
import { Loaded } from "../../../kernel/Loaded";
import { OneAtATime } from "../../../kernel/OneAtATime";
import { bestEffort } from "../../../kernel/bestEffort";
import { pages } from "../../../kernel/PageStack";
import { RequestKey } from "../../../kernel/RequestKey";
import { Scope } from "../../../kernel/Scope";
import { ownBalance } from "../../../services/ownBalance";
import { RechargeInsufficientDialog } from "../../../services/payment/RechargeInsufficientDialog";
import { CustomSnackBar, type Notice } from "../../../ui/CustomSnackBar";
import { spend } from "../../../ui/spend";
import { FormMedia } from "./FormMedia";

const EMPTY: RunSettings = { prompt: "", count: 1, watermark: true };
const toast = (text: string) => CustomSnackBar.showCenterToast(text);

export class FormController {
  readonly scope = new Scope();
  readonly media: FormMedia;
  models: readonly GenerationModel[] = [];
  modelsState: "loading" | "ready" | "failed" = "loading";
  /**
   * Stays undefined when the list arrives but is empty, although the state is then "failed" as
   * well.
   */
  modelsFailure: unknown = undefined;
  /** In whole points. */
  readonly price = new Loaded(() => this.fetchPrice());
  readonly memory: FormMemory<KeptForm>;
  /** The `id` or the `wireName` of the chosen model. */
  private modelId: string;
  /**
   * As picked, not yet fitted to the model; read `settings` for values to show. Changes replace
   * the whole object, since only the reference is observed.
   */
  private chosen: RunSettings;
  readonly #generating = new OneAtATime();
  readonly #key: RequestKey;
  /** The notice about an earlier try whose answer was lost. */
  #doubt: Notice | undefined;

  /** `keep` stores the visit for a reload. */
  constructor(
    readonly kind: WorkKind,
    readonly visit: FormVisit,
    keep: (visit: FormVisit) => void,
  ) {
    const { kept, unsent, recipe, media, original } = visit;
    const earlier = recipe && readRecipe(recipe);
    // A kept form wins over the recipe, and the recipe over the empty settings. `postId` comes
    // last, so it follows the original alone: without an original it is undefined, even if the
    // recipe brought one.
    this.chosen = kept?.settings ?? { ...EMPTY, ...earlier?.settings, postId: original?.postId };
    this.media = new FormMedia(kept?.media ?? media);
    this.modelId = kept?.modelId ?? earlier?.model ?? "";
    this.#key = new RequestKey(kept?.key);
    makeAutoObservable<this, "chosen">(this, {
      kind: false,
      visit: false,
      models: observableRef,
      modelsFailure: observableRef,
      chosen: observableRef,
    });
    this.memory = new FormMemory(this, {
      place: original || recipe || media ? undefined : kind,
      unsent,
      // What is remembered overrides the visit's own fields; the others, such as `original`, are
      // carried along for the reload.
      keep: (remembered: Remembered<KeptForm>) => keep({ ...visit, ...remembered }),
    });
  }

  onOpen(): void {
    void this.loadModels();
    this.scope.add(() => this.media.end());
    this.memory.start(this.scope);
    // No job exists until a model does, so this first fires when the models arrive. The basis is a
    // new array on each run; without the structural comparison, every key typed into the prompt
    // would ask for the price again.
    this.scope.add(
      reaction(
        () => this.job && priceBasisOf(this.job),
        () => {
          // The old price goes first, so that it is not shown beside settings it was not meant
          // for.
          this.price.set(undefined);
          void this.price.refresh();
        },
        { equals: compareStructural },
      ),
    );
    bestEffort(this.look());
  }

  /**
   * Runs at opening and on each return to the page. The steps follow one another, so `dropLost`
   * looks at the files as they are after `checkRun`.
   */
  async look(): Promise<void> {
    await this.memory.checkRun();
    await this.media.dropLost();
  }

  /**
   * An unknown or empty `modelId` falls back to the first model without being overwritten, so this
   * is undefined only while the list is empty. With models A and B and an id that fits neither, it
   * is A.
   */
  get model(): GenerationModel | undefined {
    const { models, modelId } = this;
    return models.find(({ id, wireName }) => [id, wireName].includes(modelId)) ?? models[0];
  }

  get settings(): RunSettings {
    return this.model ? fitSettings(this.chosen, this.model) : this.chosen;
  }

  /** Whether the form remakes a post. */
  get followsOriginal(): boolean {
    return this.visit.original !== undefined;
  }

  /**
   * A failed reload does not count while an earlier list is still held, because a failure leaves
   * `models` alone.
   */
  get lacksModels(): boolean {
    return !this.model && this.modelsState === "failed";
  }

  /** Whether the form takes these pictures. Until the models are loaded, this is a guess. */
  takes(pictures: "references" | "firstFrame" | "lastFrame"): boolean {
    if (this.model) return this.model[pictures] !== "none";
    // Guessed this way, an image form takes references and a video form takes both frames, while a
    // remake takes none of them.
    const usual = this.kind === "image" ? pictures === "references" : pictures !== "references";
    return usual && !this.followsOriginal;
  }

  get takesAudio(): boolean {
    // Without a model the answer is no; unlike `takes`, this does not guess.
    return this.model !== undefined && this.model.audio !== "none";
  }

  get isSending(): boolean {
    return this.#generating.isBusy;
  }

  /**
   * What a reload needs to rebuild the form through `show`. The files are noted by their places,
   * as uploads cannot be written down, and the request key goes along so that a repeated request
   * is still the same one.
   */
  get content(): KeptForm {
    const { modelId, chosen: settings, media } = this;
    return { modelId, settings, media: media.places, key: this.#key.kept };
  }

  get choices(): string {
    return JSON.stringify([this.modelId, this.chosen, mapMedia(this.media, ({ id }) => id)]);
  }

  /**
   * Given undefined, this empties the settings, the files and the key but keeps the chosen model.
   */
  show(kept: KeptForm | undefined): void {
    this.modelId = kept?.modelId ?? this.modelId;
    this.chosen = kept?.settings ?? EMPTY;
    this.media.restore(kept?.media);
    this.#key.kept = kept?.key ?? {};
  }

  /**
   * Only the prompt and the files count. A form with just another model or ratio is still empty.
   */
  get isEmpty(): boolean {
    return this.chosen.prompt === "" && this.media.isEmpty;
  }

  /**
   * Does not reject: a failure ends up in `modelsState` and `modelsFailure`, so callers may ignore
   * the promise or look at the state afterwards. The call inside is to the imported function, not
   * to this method.
   */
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
    this.chosen = { ...this.chosen, ...changes };
  }

  /**
   * The files and the prompt belong to the former model's form and are dropped. The other settings
   * stay in `chosen`, and `settings` fits them to the new model.
   */
  selectModel({ id }: GenerationModel): void {
    this.modelId = id;
    this.media.clear();
    this.choose({ prompt: "" });
  }

  /**
   * The guard spans everything from the check to the opened result page, so `isSending` also holds
   * during a reload of the models and during uploads.
   */
  generate(): Promise<void> {
    return this.#generating.run(async () => {
      if (this.modelsState === "failed") {
        // The server lists its models only for people who are signed in.
        if (!session.requireLogin()) return;
        // One tap both repeats the failed loading and, if that works, goes on to generate.
        await this.loadModels();
        if (this.scope.ended) return;
        // Checked before `problem`, which would ask for a model to be chosen although the
        // connection is what is missing.
        if (this.modelsFailure instanceof OfflineError) return toast(NOT_SENT);
      }
      const { problem } = this;
      // Problems are told before anyone is asked to sign in.
      if (problem) return toast(problem);
      if (session.requireLogin()) await this.start();
    });
  }

  /**
   * Handed to `spend` by `start`. Failures are thrown as `ApiError`, which `isRefusal` accepts, so
   * `start` can show their text unchanged.
   */
  private async prepare(): Promise<void> {
    await this.media.sendMissing().catch(() => {
      throw new ApiError("有素材上传失败，请重试或删除");
    });
    // The form may have been changed during the upload.
    if (this.problem) throw new ApiError(this.problem);
  }

  /**
   * Built anew from the current choices and `media.urls`, so it must be read after the uploads to
   * contain their addresses. Undefined without a model.
   */
  private get job(): GenerationJob | undefined {
    if (!this.model) return undefined;
    const build = this.kind === "image" ? pictureJob : videoJob;
    return build(
      this.model,
      { ...this.chosen, prompt: this.chosen.prompt.trim() },
      this.media.urls,
    );
  }

  /**
   * The first obstacle to a run, as a text to show; undefined means the form can be sent. It is
   * checked at the tap and once more after the uploads.
   */
  private get problem(): string | undefined {
    const { model, media, settings, kind, modelsState } = this;
    // While an earlier list is still there, reloading it does not block a run.
    if (modelsState === "loading" && !model) return "模型加载中，请稍候";
    // In a form that remakes a post, nobody can choose a model.
    if (!model) return this.followsOriginal ? "模型加载失败，请稍后重试" : "请选择模型";
    // A scene can stand in for the prompt, but a prompt of blanks counts as none.
    if (!settings.prompt.trim() && !settings.scene)
      return kind === "image" ? "请输入风格描述" : "请输入创意描述";
    return media.problemFor(model);
  }

  private async start(): Promise<void> {
    const prepare = () => this.prepare();
    try {
      // The choices and the job are read together inside the callback, not at the tap. What is
      // noted as sent is therefore what was sent, even if the form changes while the answer is
      // awaited.
      const sent = await spend({ price: this.price, key: this.#key, prepare }, async (once) => {
        const { choices, job } = this;
        // Keeps the form and the request key. After a reload, another tap then repeats this request instead of
        // paying again.
        this.memory.noteSending();
        return { taskNumber: await sendJob(job!, once), choices, job: job! };
      });
      if (!sent) return;
      const { taskNumber, choices, job } = sent;
      // The run exists from here on, even if the form has been closed meanwhile. So the files, the
      // memory, the balance and the old notice are settled before `scope.ended` is looked at; only
      // the result page depends on it.
      this.media.release();
      this.memory.noteSent(choices, { taskNumber });
      void ownBalance.refresh();
      CustomSnackBar.removeNotice(this.#doubt);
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
      // Done before any message, so that the next tap finds the files released and uploads them
      // again.
      if (hasTakenUploads(error)) this.media.release();
      if (isLost(error))
        this.#doubt = tellOfRun(
          "未能确认是否已提交",
          "请先到“我的资产”看看，没有的话再点一次“生成”",
        );
      else if (hasBegunBefore(error))
        tellOfRun("上一次已经提交成功", "作品会在“我的资产”里。要按现在的内容再生成，请再点一次");
      else if (lacksPoints(error)) await RechargeInsufficientDialog.show();
      else toast(isRefusal(error) ? messageOf(error, "生成失败") : explain("生成失败", error));
    }
  }

  private async fetchPrice(): Promise<number | undefined> {
    return this.job && priceOf(this.job);
  }

  /**
   * The list is set first, because `model` is computed from it. Pictures beyond the model's limit
   * are removed: four restored references and a limit of two leave the first two. An empty list
   * counts as a failure.
   */
  private takeModels(models: readonly GenerationModel[]): void {
    this.models = models;
    this.media.limitReferences(this.model?.mostReferences ?? Infinity);
    this.enter(models.length > 0 ? "ready" : "failed");
  }

  /**
   * Sets both fields in one action. Leaving out `failure` clears the one from an earlier try.
   */
  private enter(state: FormController["modelsState"], failure?: unknown): void {
    this.modelsState = state;
    this.modelsFailure = failure;
  }
}

const isRefusal = (error: unknown) => error instanceof ApiError && !(error instanceof NetworkError);

/** Whether an earlier request, whose answer was lost, has already begun to generate. */
const hasBegunBefore = (error: unknown) => error instanceof ApiError && error.status === 409;

/** Whether the files must be uploaded again, as after an earlier generation. */
const hasTakenUploads = (error: unknown) =>
  hasBegunBefore(error) || (error instanceof ApiError && error.status === 410);

/**
 * The balance is fetched again because the earlier request may have cost points. The notice is
 * returned so that `start` can take it down once a later run goes through.
 */
function tellOfRun(title: string, text: string): Notice | undefined {
  void ownBalance.refresh();
  CustomSnackBar.showNotice(title, text, () => void pages.open("/my/assets"));
  return CustomSnackBar.notice;
}

/**
 * The price is asked for again only when one of these values changes, so whatever the price
 * depends on must be listed here.
 */
function priceBasisOf({ kind, run }: GenerationJob) {
  return kind === "image" ? [run.model, run.taskCount] : [run.model, run.duration, run.resolution];
}
