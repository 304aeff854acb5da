/*
 * Holds the entries of a form that starts one generation, and ties them to a `FormMemory`. Pages
 * change entries through `edit`, and the memory is given the form itself, with `content`,
 * `choices` and `show` as its public view of them. `onOpen` starts the memory within `scope`, then
 * checks for an earlier run and for pictures whose copies are gone.
 */
import { makeAutoObservable, observableRef } from "mobx";
import { FormMemory, type Remembered } from "../../../generation/FormMemory";
import { bestEffort } from "../../../kernel/bestEffort";
import { Scope } from "../../../kernel/Scope";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { ownCopies } from "../../../upload/ownCopies";

export interface Pictured {
  /** The paths of the pictures' copies on the phone. Each picture has a fixed position in the form. */
  readonly pictures: readonly (string | undefined)[];
}

interface Options<Entries> extends Remembered<Entries> {
  /** The name under which unsent content is stored. Undefined for a form that opens with given content. */
  readonly place: string | undefined;
  readonly keep: (remembered: Remembered<Entries>) => void;
}

export class OneShotForm<Entries extends Pictured> {
  readonly scope = new Scope();
  readonly memory: FormMemory<Entries>;
  /**
   * Observed by reference only, so it must be replaced as a whole; changing a field in place would
   * redraw nothing.
   */
  entries: Entries;
  readonly #first: Entries;

  /**
   * Remembered entries win over `first`, which is still kept for `show` to return to.
   */
  constructor(first: Entries, { kept = first, ...options }: Options<Entries>) {
    this.#first = first;
    this.entries = kept;
    // `autoBind` lets pages take `edit` out of the form and call it on its own. This comes before
    // the memory is created, so the memory receives an observable form.
    makeAutoObservable(this, { entries: observableRef }, { autoBind: true });
    this.memory = new FormMemory(this, options);
  }

  onOpen(): void {
    this.memory.start(this.scope);
    bestEffort(this.look());
  }

  /**
   * The pictures are examined only after `checkRun` has finished, on the entries as they are by
   * then.
   */
  async look(): Promise<void> {
    await this.memory.checkRun();
    await this.dropLost();
  }

  get content(): Entries {
    return this.entries;
  }

  get choices(): string {
    return JSON.stringify(this.entries);
  }

  show(entries = this.#first): void {
    this.entries = entries;
  }

  edit(changes: Partial<Entries>): void {
    this.entries = { ...this.entries, ...changes };
  }

  private async dropLost(): Promise<void> {
    const { pictures } = this.entries;
    const copies = await ownCopies.list();
    this.leaveOut(pictures.filter((path) => path !== undefined && !copies.includes(path)));
  }

  /**
   * Empties the places of lost pictures without moving the others: ["a", "b"] with "a" lost
   * becomes [undefined, "b"]. It reads the entries anew, so edits made while the copies were being
   * listed survive. As a method of its own it runs as a MobX action, which code after an `await`
   * no longer does.
   */
  private leaveOut(lost: readonly unknown[]): void {
    if (lost.length === 0) return;
    const left = this.entries.pictures.map((path) => (lost.includes(path) ? undefined : path));
    this.entries = { ...this.entries, pictures: left };
    CustomSnackBar.showCenterToast("参考素材已删除，请重新添加");
  }
}
