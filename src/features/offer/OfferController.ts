/*
 * Holds the form that offers a script on the market, and sends it. Loading finds the latest offer,
 * opens the script and merges the person's changes into the fresh values; publishing checks the
 * form, obtains a decision, saves the script and creates the offer. Merging needs three forms: the
 * opened one as common base, the typed one and the one now on the market. The typed form, its base
 * and its request key are kept together, so that a later visit can resume them.
 */
import { compareStructural, makeAutoObservable, observableRef, runInAction } from "mobx";
import { ApiError, explain } from "../../api/ApiError";
import { doSurely } from "../../api/doSurely";
import { createScript, type ScriptMarketItem } from "../../api/scriptMarket";
import { session } from "../../api/Session";
import { serverIdOf } from "../../api/scripts/ScriptLinks";
import type { ScriptModel } from "../../api/scripts/ScriptModel";
import { bestEffort } from "../../kernel/bestEffort";
import { type Decision, underKey } from "../../kernel/Decision";
import { OneAtATime } from "../../kernel/OneAtATime";
import { type KeptRequestKey, RequestKey } from "../../kernel/RequestKey";
import { Scope } from "../../kernel/Scope";
import { keptScripts } from "../../saved/keptScripts";
import { Unsent } from "../../saved/Unsent";
import { contentForMarket } from "../../scripts/contentForMarket";
import { mergeForm } from "../../scripts/merge";
import type { OfferVisit } from "../../scripts/scriptPages";
import { openScript } from "../../scripts/openScript";
import { findOffers, noteOffer } from "../../scripts/scriptOffers";
import type { ScriptWork } from "../../scripts/ScriptWork";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { decideByTap } from "../../ui/decide";
import { askToBeFree } from "../../ui/form/askToBeFree";
import { withTag } from "../../ui/form/withTag";
import { priceIn } from "../../ui/form/priceIn";
import { bytesOf, sha256 } from "../../upload/digests";
import { formFor, type Mistakes, mistakesIn, type OfferForm, rememberPrice } from "./offerRules";

/**
 * Tells "looked and found no offer" from no answer at all, which #offer refuses.
 */
interface OnMarket {
  readonly offer: ScriptMarketItem | undefined;
}

interface UnsentOffer {
  readonly form: OfferForm;
  readonly opened: OfferForm;
  readonly key: KeptRequestKey;
}

export class OfferController {
  readonly scope = new Scope();
  readonly isKept = true;
  readonly publishing = new OneAtATime();
  form: OfferForm | undefined = undefined;
  error: unknown = undefined;
  private work: ScriptWork | undefined = undefined;
  /**
   * The form as last loaded or sent. Merges compare with it to see what the person changed.
   */
  private opened: OfferForm | undefined = undefined;
  /**
   * Set by the first try to publish, so that an untouched form shows no mistakes.
   */
  private isChecked = false;
  readonly #key = new RequestKey();
  readonly #scriptId: string;
  readonly #unsent: Unsent;

  constructor({ scriptId }: OfferVisit) {
    this.#scriptId = scriptId;
    // Only references are watched, so a form has to be replaced, as edit does. Changing a field in
    // place would go unnoticed.
    makeAutoObservable<this, "work" | "opened">(this, {
      form: observableRef,
      error: observableRef,
      work: observableRef,
      opened: observableRef,
    });
    this.#unsent = new Unsent(() => `offer/${scriptId}`, this);
  }

  onOpen(): void {
    // Comes before loading, so that show can merge a form that has been resumed.
    this.scope.add(this.#unsent.keep());
    void this.load();
  }

  /** Also called when the person returns, since another device may have changed the offer. */
  async load(): Promise<void> {
    this.error = undefined;
    try {
      const offer = await findOffer(this.#scriptId);
      const work = await openScript(this.#scriptId);
      // Each load opens the script anew, and the scope ends every one of these works.
      this.scope.add(() => work.end());
      this.show(work, formFor(work.script, offer));
    } catch (error) {
      // After an await the code has left the action, so this write needs its own. A form shown
      // earlier stays.
      runInAction(() => (this.error = error));
    }
  }

  get script(): ScriptModel | undefined {
    return this.work?.script;
  }

  get mistakes(): Mistakes {
    return this.isChecked && this.form ? mistakesIn(this.form) : {};
  }

  /**
   * Undefined if there is nothing to keep. A request key is kept even if the form is unchanged,
   * because an offer may have been sent under it without an answer.
   */
  get unsent(): UnsentOffer | undefined {
    const { form, opened } = this;
    const key = this.#key.kept;
    if (!form || !opened || (!key.key && compareStructural(form, opened))) return undefined;
    return { form, opened, key };
  }

  get isSending(): boolean {
    return this.publishing.isBusy;
  }

  /**
   * Without arguments it drops the person's changes: the form returns to the opened one and the
   * key is cleared.
   */
  resume({ form, opened = this.opened, key = {} }: Partial<UnsentOffer> = {}): void {
    this.opened = opened;
    this.form = form ?? opened;
    this.#key.kept = key;
  }

  edit(changes: Partial<OfferForm>): void {
    if (this.form) this.form = { ...this.form, ...changes };
  }

  /** A tag that exists already stays in the input. */
  addTag(): void {
    const { tags: former = [], newTag = "" } = this.form ?? {};
    const tags = withTag(former, newTag);
    // The same array coming back means that nothing was added, so the typed text is left alone.
    if (tags !== former) this.edit({ tags, newTag: "" });
  }

  removeTag(tag: string): void {
    this.edit({ tags: this.form?.tags.filter((each) => each !== tag) ?? [] });
  }

  async publish(): Promise<boolean> {
    const { form, work } = this;
    // The login is asked for last, so nobody is sent to sign in while the form is missing or an
    // offer is on its way.
    if (!form || !work || this.publishing.isBusy || !session.requireLogin()) return false;
    this.isChecked = true;
    if (Object.values(this.mistakes).some(Boolean)) return false;
    // A tag still in the input is sent too: "古" in newTag moves to tags.
    this.addTag();
    try {
      const isOut = await this.publishing.run(async () => {
        // An empty price asks whether the script should be free. Without a decision nothing is
        // sent and publish gives false.
        const once = form.price.trim() ? decideByTap() : await this.#askToBeFree();
        return once !== undefined && this.#send(work, once);
      });
      if (isOut) CustomSnackBar.showCenterToast("上传成功！");
      return isOut ?? false;
    } catch (failure) {
      CustomSnackBar.showCenterToast(explain("上传失败", failure));
      return false;
    }
  }

  async #askToBeFree(): Promise<Decision | undefined> {
    const once = await askToBeFree();
    // Sets the price, so that a retry doesn't ask again.
    if (once) this.edit({ price: "0" });
    return once;
  }

  async #send(work: ScriptWork, once: Decision): Promise<true> {
    // Read only now, since addTag and #askToBeFree may have replaced the form.
    const typed = this.form!;
    work.change((script) => rememberPrice(script, typed.price));
    // A failed save stops the offer only if the script isn't on the server yet. Otherwise its
    // server id is known, and the offer carries the content itself.
    if (!(await work.save()) && !work.isOnServer()) throw new ApiError(work.problem);
    const offered = await doSurely({
      look: async () => ({ offer: await findOffer(this.#scriptId) }),
      act: (market) => this.#offer(work, typed, market, once),
      // A changed updatedAt shows that the offer went through. No offer before and one after
      // counts as well; equal times, or none on both sides, give undefined.
      resultBetween: ({ offer: former }, { offer }) =>
        offer?.updatedAt.getTime() === former?.updatedAt.getTime() ? undefined : offer,
    });
    this.settle();
    bestEffort(noteOffer(work.script.id, offered));
    // Reloads the list of scripts, which shows which ones are on offer.
    bestEffort(keptScripts.load());
    return true;
  }

  async #offer(
    work: ScriptWork,
    typed: OfferForm,
    market: OnMarket | undefined,
    decision: Decision,
  ): Promise<ScriptMarketItem> {
    if (!market) throw new ApiError("服务暂时不可用，请稍后重试");
    // Another device may have changed the offer since the form was opened.
    const { offer: former } = market;
    // If the form was opened at price 9, the title was edited here and the market now says 20, the
    // new title goes out with price 20.
    const { title, genre, description, tags, price } = former
      ? mergeForm(this.opened ?? typed, typed, formFor(work.script, former))
      : typed;
    const offer = {
      projectId: serverIdOf(work.script.id),
      title: title.trim(),
      genre,
      description: description.trim(),
      tags,
      price: priceIn(price),
      isPublic: true,
      coverImage: work.script.coverImageUrl,
      scriptData: contentForMarket(work.script),
    };
    // The digest covers the whole offer and so ties the request key to exactly this content. Even
    // reordering the properties above would change it.
    const digest = await sha256(bytesOf(JSON.stringify(offer)));
    return createScript(offer, underKey(decision, this.#key.for(digest)));
  }

  /**
   * Makes the sent form the new base, so that it no longer counts as changed, and starts a new key
   * for the next offer.
   */
  private settle(): void {
    this.opened = this.form;
    this.#key.renew();
  }

  /**
   * The first load shows the market's values as they are. Later ones carry over what the person
   * changed since the former base, then make the new values the base.
   */
  private show(work: ScriptWork, now: OfferForm): void {
    const { form, opened } = this;
    this.work = work;
    this.opened = now;
    this.form = form && opened ? mergeForm(opened, form, now) : now;
  }
}

/**
 * Takes the last offer found, or undefined if the script has none.
 */
const findOffer = async (scriptId: string) => (await findOffers(scriptId)).at(-1);
