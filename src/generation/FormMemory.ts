import { makeAutoObservable, observableRef, reaction } from "mobx";
import type { PageController } from "../kernel/PageEntry";
import type { Scope } from "../kernel/Scope";
import { textAt, Unsent, type Writing } from "../saved/Unsent";
import { isSent } from "../saved/unsentWords";
import { answerTo, checkRun, type RunCheck, type SentRun } from "./sentRun";

/** How long the form waits after a change before it is stored, so that it isn't stored at every key. */
const KEEP_AFTER_MS = 300;

/** A form, as `FormMemory` sees it. */
interface Form<Content> {
  /** What the person has put in, as plain data. */
  readonly content: Content;
  /** A text that changes whenever the person changes something in the form, and at no other time. */
  readonly choices: string;
  readonly isSending?: boolean;
  /** Fills the form, or empties it if there is no content. */
  show(content: Content | undefined): void;
}

/** Content that was sent with a run. It comes back into the form if the run fails. */
interface SentContent<Content> {
  readonly content: Content;
  readonly run: SentRun;
}

/** What the page gets back after a reload. */
export interface Remembered<Content> {
  /** The form's content, if it has no changes that could be lost. */
  readonly kept?: Content | undefined;
  /** The content that could be lost. Undefined if `Unsent` stores it for all tabs. */
  readonly unsent?: Content | SentContent<Content> | undefined;
}

interface Options<Content> {
  /**
   * The name under which the next visit finds the content. A form that opens with content of its own has
   * none.
   */
  readonly place: string | undefined;
  /** The unsent content that the page got back after a reload. */
  readonly unsent?: Remembered<Content>["unsent"];
  readonly keep: (remembered: Remembered<Content>) => void;
}

/**
 * Keeps what somebody has put into a form until a run has succeeded with it. Meanwhile the next visit starts
 * with an empty form. If the run fails, the content comes back.
 */
export class FormMemory<Content extends object> implements Writing, PageController {
  private sent: SentContent<Content> | undefined = undefined;
  /** The `choices` that can't be lost, since the form opened with them or a run has them. */
  private settled: string | undefined;
  readonly #form: Form<Content>;
  readonly #keep: Options<Content>["keep"];
  readonly #shared: Unsent | undefined;

  /** To be created at the end of the form's constructor, since it may fill the form at once. */
  constructor(form: Form<Content>, { place, unsent, keep }: Options<Content>) {
    this.#form = form;
    this.#keep = keep;
    this.settled = form.choices;
    makeAutoObservable<this, "sent">(this, { sent: observableRef });
    if (unsent) this.resume(unsent);
    if (place) this.#shared = new Unsent(() => `form/${place}`, this);
  }

  start(scope: Scope): void {
    if (this.#shared) scope.add(this.#shared.keep());
    const keep = () => this.keep();
    scope.add(reaction(() => this.remembered, keep, { delay: KEEP_AFTER_MS }));
    const answer = () => this.sent && answerTo(this.sent.run);
    scope.add(reaction(answer, () => void this.checkRun()));
  }

  get isSending(): boolean {
    return this.#form.isSending ?? false;
  }

  get unsent(): Content | SentContent<Content> | undefined {
    return this.hasChanged ? this.#form.content : this.sent;
  }

  resume(unsent: Content | SentContent<Content> | undefined): void {
    this.sent = unsent && isSentContent(unsent) ? unsent : undefined;
    if (unsent && !isSentContent(unsent)) return this.#form.show(unsent);
    if (!this.hasChanged) return;
    // The content was sent or deleted in another tab.
    this.#form.show(undefined);
    this.settled = this.#form.choices;
  }

  /** Whether the page can be left without a question. */
  get isKept(): boolean {
    return this.#shared !== undefined || !this.isBegun;
  }

  get isBegun(): boolean {
    return this.unsent !== undefined;
  }

  /** To be called before a job is sent. Until its answer has come, a reload brings back the whole form. */
  noteSending(): void {
    if (this.mayBeLost) this.settled = undefined;
    this.sent = undefined;
    this.keep();
  }

  /**
   * To be called when a run has begun with these choices. If the person has changed the form meanwhile, its
   * content stays there and isn't tied to the run.
   */
  noteSent(choices: string, run: SentRun): void {
    if (choices !== this.#form.choices) return;
    if (this.mayBeLost) this.sent = { content: this.#form.content, run };
    this.settled = choices;
    this.keep();
  }

  /** Asks how the run stands. If it has failed, its content comes back into the form. */
  async checkRun(): Promise<void> {
    const { sent } = this;
    if (!sent) return;
    const check = await checkRun(sent.run);
    if (sent === this.sent) this.judge(sent.content, check);
  }

  private get hasChanged(): boolean {
    return this.#form.choices !== this.settled;
  }

  /** Whether the content exists only here. What a form opened with can be found where it came from. */
  private get mayBeLost(): boolean {
    return this.#shared !== undefined || this.isBegun;
  }

  private get remembered(): Remembered<Content> {
    return {
      // Left out after a change, since another tab may send the changed content before this one reloads.
      kept: this.hasChanged ? undefined : this.#form.content,
      unsent: this.#shared ? undefined : this.unsent,
    };
  }

  private keep(): void {
    this.#keep(this.remembered);
  }

  private judge(content: Content, { state, run }: RunCheck): void {
    this.sent = state === "running" ? { content, run } : undefined;
    // If the person has begun something else, that stays in the form.
    if (state !== "failed" || this.hasChanged) return;
    this.#form.show(content);
    this.settled = undefined;
  }
}

/** Whether the form with this name has stored the content of the run, in case that fails. */
export const keepsContentOf = (place: string, taskNumber: string) =>
  textAt(`form/${place}`)?.includes(taskNumber) ?? false;

const isSentContent = <Content extends object>(
  unsent: Content | SentContent<Content>,
): unsent is SentContent<Content> => isSent(unsent);
