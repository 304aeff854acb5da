import { makeAutoObservable, observableRef, reaction } from "mobx";
import type { PageController } from "../kernel/PageEntry";
import type { Scope } from "../kernel/Scope";
import { textAt, Unsent, type Writing } from "../saved/Unsent";
import { isSent } from "../saved/unsentWords";
import { answerTo, lookAt, type Look, type SentRun } from "./sentRun";

/** Typing pauses often enough. */
const KEEP_AFTER_MS = 300;

/** What a form has to say for itself. */
interface Form<Content> {
  /** Plain data. */
  readonly content: Content;
  /** Becomes another text whenever its person changes something, and only then. */
  readonly choices: string;
  readonly isSending?: boolean;
  /** Without content it is empty. */
  show(content: Content | undefined): void;
}

/** What has gone with a run, and comes back if that fails. */
interface Lent<Content> {
  readonly content: Content;
  readonly run: SentRun;
}

/** What a reload gives the page back. */
export interface Remembered<Content> {
  /** What it showed, if nothing of that could be lost. */
  readonly kept?: Content | undefined;
  /** What could, unless it is kept for all tabs. */
  readonly unsent?: Content | Lent<Content> | undefined;
}

interface Options<Content> {
  /** Where the next visit finds it. A form that opens with something of its own has no such place. */
  readonly place: string | undefined;
  /** As a reload gave it back. */
  readonly unsent?: Remembered<Content>["unsent"];
  readonly keep: (remembered: Remembered<Content>) => void;
}

/**
 * Keeps what somebody has put into a form until a run has made something of it. The run takes it along: the
 * next visit begins with an empty form, and finds it again if the run has failed.
 */
export class FormMemory<Content extends object> implements Writing, PageController {
  private lent: Lent<Content> | undefined = undefined;
  /** The choices that nobody would miss: the form came with them, or a run has them. */
  private settled: string | undefined;
  readonly #form: Form<Content>;
  readonly #keep: Options<Content>["keep"];
  readonly #shared: Unsent | undefined;

  /** To be made last in the form's constructor. */
  constructor(form: Form<Content>, { place, unsent, keep }: Options<Content>) {
    this.#form = form;
    this.#keep = keep;
    this.settled = form.choices;
    makeAutoObservable<this, "lent">(this, { lent: observableRef });
    if (unsent) this.resume(unsent);
    if (place) this.#shared = new Unsent(() => `form/${place}`, this);
  }

  start(scope: Scope): void {
    if (this.#shared) scope.add(this.#shared.keep());
    const keep = () => this.keep();
    scope.add(reaction(() => this.remembered, keep, { delay: KEEP_AFTER_MS }));
    const answer = () => this.lent && answerTo(this.lent.run);
    scope.add(reaction(answer, () => void this.look()));
  }

  get isSending(): boolean {
    return this.#form.isSending ?? false;
  }

  get unsent(): Content | Lent<Content> | undefined {
    return this.hasChanged ? this.#form.content : this.lent;
  }

  resume(unsent: Content | Lent<Content> | undefined): void {
    this.lent = unsent && isLent(unsent) ? unsent : undefined;
    if (unsent && !isLent(unsent)) return this.#form.show(unsent);
    if (!this.hasChanged) return;
    // It was sent, or emptied, in another tab.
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

  /** To be called before an order: until its answer has come, all of it is there again after a reload. */
  hold(): void {
    if (this.mayBeLost) this.settled = undefined;
    this.lent = undefined;
    this.keep();
  }

  /** To be called when a run has begun with these choices. What was changed since stays with the form. */
  lend(choices: string, run: SentRun): void {
    if (choices !== this.#form.choices) return;
    if (this.mayBeLost) this.lent = { content: this.#form.content, run };
    this.settled = choices;
    this.keep();
  }

  /** Asks what has become of the run. */
  async look(): Promise<void> {
    const { lent } = this;
    if (!lent) return;
    const look = await lookAt(lent.run);
    if (lent === this.lent) this.judge(lent.content, look);
  }

  private get hasChanged(): boolean {
    return this.#form.choices !== this.settled;
  }

  /** What came with the form, and was left as it was, is found where it came from. */
  private get mayBeLost(): boolean {
    return this.#shared !== undefined || this.isBegun;
  }

  private get remembered(): Remembered<Content> {
    return {
      // What is kept for all tabs may be sent by another one before a reload.
      kept: this.hasChanged ? undefined : this.#form.content,
      unsent: this.#shared ? undefined : this.unsent,
    };
  }

  private keep(): void {
    this.#keep(this.remembered);
  }

  private judge(content: Content, { state, run }: Look): void {
    this.lent = state === "running" ? { content, run } : undefined;
    // Whoever has begun something else goes on with that.
    if (state !== "failed" || this.hasChanged) return;
    this.#form.show(content);
    this.settled = undefined;
  }
}

/** Whether the form that opens there has back what went with the run, should that have failed. */
export const awaits = (place: string, taskNumber: string) =>
  textAt(`form/${place}`)?.includes(taskNumber) ?? false;

const isLent = <Content extends object>(unsent: Content | Lent<Content>): unsent is Lent<Content> =>
  isSent(unsent);
