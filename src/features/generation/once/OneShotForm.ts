import { makeAutoObservable, observableRef, reaction } from "mobx";
import { bestEffort } from "../../../kernel/bestEffort";
import { Scope } from "../../../kernel/Scope";
import { Unsent } from "../../../saved/Unsent";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { ownCopies } from "../../../upload/ownCopies";

/** Typing pauses often enough. */
const KEEP_AFTER_MS = 300;

export interface Pictured {
  /** Paths of the phone's copies, by their places in the form. */
  readonly pictures: readonly (string | undefined)[];
  readonly prompt?: string;
}

interface Options<Entries> {
  /** Where it is kept until it is sent. One that opens with something of its own has no such place. */
  readonly place?: string | undefined;
  /** Has a reload open the page with these. */
  readonly keep: (entries: Entries | undefined) => void;
}

/** What a page's form holds, all of which goes with one job. */
export class OneShotForm<Entries extends Pictured> {
  readonly scope = new Scope();
  entries: Entries;
  /** As it was opened, or sent last. */
  private settled: string;
  readonly #first: Entries;
  readonly #keep: Options<Entries>["keep"];
  readonly #unsent: Unsent | undefined;

  constructor(first: Entries, { place, keep }: Options<Entries>) {
    this.entries = this.#first = first;
    this.settled = JSON.stringify(first);
    this.#keep = keep;
    makeAutoObservable(this, { entries: observableRef }, { autoBind: true });
    if (place) this.#unsent = new Unsent(() => `form/${place}`, this);
  }

  onOpen(): void {
    const shared = this.#unsent;
    if (shared) this.scope.add(shared.keep());
    this.scope.add(
      reaction(
        () => (shared && this.unsent ? undefined : this.entries),
        (entries) => this.#keep(entries),
        { delay: KEEP_AFTER_MS },
      ),
    );
    bestEffort(ownCopies.list().then(this.dropLost));
  }

  get unsent(): Entries | undefined {
    return JSON.stringify(this.entries) === this.settled ? undefined : this.entries;
  }

  resume(entries: Entries | undefined): void {
    this.entries = entries ?? this.#first;
    if (!entries) this.settled = JSON.stringify(this.#first);
  }

  get isKept(): boolean {
    return this.#unsent !== undefined;
  }

  get isEdited(): boolean {
    return this.unsent !== undefined;
  }

  get isBegun(): boolean {
    const { pictures, prompt } = this.entries;
    return Boolean(prompt) || pictures.some(Boolean);
  }

  edit(changes: Partial<Entries>): void {
    this.entries = { ...this.entries, ...changes };
  }

  /** Opens the page of the run, which answers whether that has failed: then there is still all to send. */
  async send(run: () => Promise<boolean | undefined>): Promise<void> {
    this.settle(JSON.stringify(this.entries));
    if (await run()) this.settle("");
  }

  private settle(text: string): void {
    this.settled = text;
  }

  private dropLost(copies: readonly string[]): void {
    const isLost = (path: string | undefined) => path !== undefined && !copies.includes(path);
    const { pictures } = this.entries;
    if (!pictures.some(isLost)) return;
    const left = pictures.map((path) => (isLost(path) ? undefined : path));
    this.entries = { ...this.entries, pictures: left };
    CustomSnackBar.showCenterToast("参考素材已删除，请重新添加");
  }
}
