import { autorun, compareStructural, makeAutoObservable, observableRef, runInAction } from "mobx";
import { ApiError, explain } from "../../api/ApiError";
import { doSurely } from "../../api/doSurely";
import { createScript, fetchScriptDetail, type ScriptMarketItem } from "../../api/scriptMarket";
import { session } from "../../api/Session";
import { getEveryProject } from "../../api/scripts/projects";
import { serverIdOf } from "../../api/scripts/ScriptLinks";
import type { ScriptModel } from "../../api/scripts/ScriptModel";
import { bestEffort } from "../../kernel/bestEffort";
import { OneAtATime } from "../../kernel/OneAtATime";
import { RequestKey } from "../../kernel/RequestKey";
import { Scope } from "../../kernel/Scope";
import { keptScripts } from "../../saved/keptScripts";
import { contentForMarket } from "../../scripts/contentForMarket";
import { mergeForm } from "../../scripts/merge";
import type { OfferForm, OfferVisit } from "../../scripts/offerPage";
import { openScript } from "../../scripts/openScript";
import type { ScriptWork } from "../../scripts/ScriptWork";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { askToBeFree } from "../../ui/form/askToBeFree";
import { withTag } from "../../ui/form/withTag";
import { priceIn } from "../../ui/form/priceIn";
import { bytesOf, sha256 } from "../../upload/digests";
import { formFor, type Mistakes, mistakesIn, rememberPrice } from "./offerRules";

/** Often enough for whoever types, and seldom enough for the browser. */
const KEEP_AFTER_MS = 300;

interface OnMarket {
  readonly offer: ScriptMarketItem | undefined;
}

/** Puts one of the person's scripts on offer in the market. */
export class OfferController {
  readonly scope = new Scope();
  readonly publishing = new OneAtATime();
  /** There as soon as the script is. */
  form: OfferForm | undefined = undefined;
  newTag = "";
  error: unknown = undefined;
  private work: ScriptWork | undefined = undefined;
  /** Mistakes show from the first try on. */
  private isChecked = false;
  readonly #visit: OfferVisit;
  readonly #keep: (visit: OfferVisit) => void;
  readonly #key: RequestKey;
  /** The form before its author changed anything. */
  #opened: OfferForm | undefined;

  /** `keep` has a reload open the form as it is. */
  constructor(visit: OfferVisit, keep: (visit: OfferVisit) => void) {
    this.#visit = visit;
    this.#keep = keep;
    this.#key = new RequestKey(visit.kept?.key);
    this.#opened = visit.kept?.opened;
    makeAutoObservable<this, "work">(this, {
      form: observableRef,
      error: observableRef,
      work: observableRef,
    });
  }

  onOpen(): void {
    this.scope.add(autorun(() => this.#remember(), { delay: KEEP_AFTER_MS }));
    void this.load();
  }

  async load(): Promise<void> {
    this.error = undefined;
    try {
      const { scriptId, kept } = this.#visit;
      const offer = kept ? undefined : await findOffer(scriptId);
      const work = await openScript(scriptId);
      this.scope.add(() => work.end());
      this.#opened ??= formFor(work.script, offer);
      runInAction(() => {
        this.work = work;
        this.form = kept?.form ?? this.#opened;
      });
    } catch (error) {
      runInAction(() => (this.error = error));
    }
  }

  get script(): ScriptModel | undefined {
    return this.work?.script;
  }

  get isEdited(): boolean {
    return this.newTag !== "" || !compareStructural(this.form, this.#opened);
  }

  get mistakes(): Mistakes {
    return this.isChecked && this.form ? mistakesIn(this.form) : {};
  }

  edit(changes: Partial<OfferForm>): void {
    if (this.form) this.form = { ...this.form, ...changes };
  }

  setNewTag(text: string): void {
    this.newTag = text;
  }

  /** One that is there already stays in its field. */
  addTag(): void {
    const former = this.form?.tags ?? [];
    const tags = withTag(former, this.newTag);
    if (tags === former) return;
    this.edit({ tags });
    this.newTag = "";
  }

  removeTag(tag: string): void {
    this.edit({ tags: this.form?.tags.filter((each) => each !== tag) ?? [] });
  }

  /** Tells whether the script is in the market now. */
  async publish(): Promise<boolean> {
    const { form, work } = this;
    if (!form || !work || this.publishing.isBusy || !session.requireLogin()) return false;
    this.isChecked = true;
    if (Object.keys(this.mistakes).length > 0) return false;
    this.addTag();
    try {
      const isOut = await this.publishing.run(
        async () => (await this.#hasPrice()) && this.#send(work, this.form ?? form),
      );
      if (isOut) CustomSnackBar.showCenterToast("上传成功！");
      return isOut ?? false;
    } catch (failure) {
      CustomSnackBar.showCenterToast(explain("上传失败", failure));
      return false;
    }
  }

  async #hasPrice(): Promise<boolean> {
    if (this.form?.price.trim()) return true;
    const isFree = await askToBeFree();
    // Whoever tries again has said so already.
    if (isFree) this.edit({ price: "0" });
    return isFree;
  }

  /** The script's own page closes afterwards, so what was changed there is saved first. */
  async #send(work: ScriptWork, typed: OfferForm): Promise<true> {
    work.change((script) => rememberPrice(script, typed.price));
    if (!(await work.save())) throw new ApiError(work.problem);
    await doSurely({
      look: async () => ({ offer: await findOffer(this.#visit.scriptId) }),
      act: (market) => this.#offer(work, typed, market),
      resultBetween: ({ offer: former }, { offer }) =>
        offer?.updatedAt.getTime() === former?.updatedAt.getTime() ? undefined : offer,
    });
    this.#key.renew();
    bestEffort(keptScripts.expire());
    return true;
  }

  async #offer(work: ScriptWork, typed: OfferForm, market: OnMarket | undefined) {
    if (!market) throw new ApiError("服务暂时不可用，请稍后重试");
    // Another device may have changed it since the form was opened.
    const { offer: former } = market;
    const { price, ...form } = former
      ? mergeForm(this.#opened ?? typed, typed, formFor(work.script, former))
      : typed;
    const offer = {
      projectId: serverIdOf(work.script.id),
      ...form,
      title: form.title.trim(),
      description: form.description.trim(),
      price: priceIn(price),
      isPublic: true,
      coverImage: work.script.coverImageUrl,
      scriptData: contentForMarket(work.script),
    };
    const once = this.#key.for(await sha256(bytesOf(JSON.stringify(offer))));
    // A reload while the answer is under way must not lose the key.
    this.#remember();
    return createScript(offer, once);
  }

  #remember(): void {
    const { scriptId } = this.#visit;
    const [form, opened] = [this.form, this.#opened];
    if (form && opened) this.#keep({ scriptId, kept: { form, opened, key: this.#key.kept } });
  }
}

/** What the market already shows of the script: the next offer takes its place. */
async function findOffer(scriptId: string): Promise<ScriptMarketItem | undefined> {
  const scripts = await getEveryProject();
  const projectId = serverIdOf(scriptId);
  const offerId = scripts.find(({ id }) => id === projectId)?.marketScriptId;
  return offerId ? fetchScriptDetail(offerId) : undefined;
}
