import { makeAutoObservable, observableRef, reaction } from "mobx";
import type { PageController } from "../kernel/PageEntry";
import type { Scope } from "../kernel/Scope";
import { textAt, Unsent, type Writing } from "../saved/Unsent";
import { isSent } from "../saved/unsentWords";
import { answerTo, checkRun, type RunCheck, type SentRun } from "./sentRun";

const KEEP_AFTER_MS = 300;

interface Form<Content> {
  /** Plain data. */
  readonly content: Content;
  /** All that the person has chosen, as one text. Another text means that the form has changed. */
  readonly choices: string;
  readonly isSending?: boolean;
  show(content: Content | undefined): void;
}

interface SentContent<Content> {
  readonly content: Content;
  readonly run: SentRun;
}

export interface Remembered<Content> {
  /** The content of a form without unsent changes. */
  readonly kept?: Content | undefined;
  /** The content that could be lost. Undefined if `Unsent` stores it for all tabs. */
  readonly unsent?: Content | SentContent<Content> | undefined;
}

interface Options<Content> {
  /**
   * The name under which the next visit finds unsent content. Undefined for a form that opens with given
   * content, such as a post's settings.
   */
  readonly place: string | undefined;
  readonly unsent?: Remembered<Content>["unsent"];
  readonly keep: (remembered: Remembered<Content>) => void;
}

/** If a run fails, its content comes back into the form, unless something else was begun there. */
export class FormMemory<Content extends object> implements Writing, PageController {
  private sent: SentContent<Content> | undefined = undefined;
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
    // The content was sent or deleted elsewhere, or belongs to another account.
    this.#form.show(undefined);
    this.settled = this.#form.choices;
  }

  get isKept(): boolean {
    return this.#shared !== undefined || !this.isBegun;
  }

  get isBegun(): boolean {
    return this.unsent !== undefined;
  }

  noteSending(): void {
    if (this.mayBeLost) this.settled = undefined;
    this.sent = undefined;
    this.keep();
  }

  /**
   * To be called when a run begins with these `choices`. Does nothing if the person has changed the form
   * since.
   */
  noteSent(choices: string, run: SentRun): void {
    if (choices !== this.#form.choices) return;
    if (this.mayBeLost) this.sent = { content: this.#form.content, run };
    this.settled = choices;
    this.keep();
  }

  async checkRun(): Promise<void> {
    const { sent } = this;
    if (!sent) return;
    const check = await checkRun(sent.run);
    if (sent === this.sent) this.judge(sent.content, check);
  }

  private get hasChanged(): boolean {
    return this.#form.choices !== this.settled;
  }

  /** Content from a post or an earlier work can be loaded again, unless the person has changed it. */
  private get mayBeLost(): boolean {
    return this.#shared !== undefined || this.isBegun;
  }

  private get remembered(): Remembered<Content> {
    return {
      // Leaves out changed content, since another tab may send it before this page reloads.
      kept: this.hasChanged ? undefined : this.#form.content,
      unsent: this.#shared ? undefined : this.unsent,
    };
  }

  private keep(): void {
    this.#keep(this.remembered);
  }

  private judge(content: Content, { state, run }: RunCheck): void {
    this.sent = state === "running" ? { content, run } : undefined;
    if (state !== "failed" || this.hasChanged) return;
    this.#form.show(content);
    this.settled = undefined;
  }
}

/** Whether the form with this name has stored the content of the run, in case the run fails. */
export const keepsContentOf = (place: string, taskNumber: string) =>
  textAt(`form/${place}`)?.includes(taskNumber) ?? false;

const isSentContent = <Content extends object>(
  unsent: Content | SentContent<Content>,
): unsent is SentContent<Content> => isSent(unsent);
