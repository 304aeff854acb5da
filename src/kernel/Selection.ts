/*
 * Holds the items picked from a list, told apart by `id`, and hands them to one piece of work at a
 * time. `toggle` changes the choice within the limit `most`; `use` leaves it as it is, and `end`
 * clears it.
 */
import { makeAutoObservable, observableRef } from "mobx";
import { OneAtATime } from "./OneAtATime";

export class Selection<Item extends { readonly id: string }> {
  /** Whether a tap on an item selects it, rather than opens it. */
  isOn = false;
  /** In the order in which they were selected. */
  items: readonly Item[] = [];
  readonly #deeds = new OneAtATime();

  constructor(readonly most = Infinity) {
    makeAutoObservable(this, { items: observableRef });
  }

  start(): void {
    this.isOn = true;
  }

  end(): void {
    this.isOn = false;
    this.items = [];
  }

  has({ id }: Item): boolean {
    return this.items.some((item) => item.id === id);
  }

  /**
   * With `most` at 1, another item replaces the chosen one. With 3, a fourth is refused and the
   * result is false.
   */
  toggle(item: Item): boolean {
    if (this.has(item)) this.drop(item.id);
    else if (this.most === 1) this.items = [item];
    else if (this.items.length < this.most) this.items = [...this.items, item];
    else return false;
    return true;
  }

  get isUsable(): boolean {
    return this.items.length > 0 && !this.#deeds.isBusy;
  }

  /**
   * Does nothing, and throws nothing, when no item is selected or `#deeds` is busy.
   */
  async use(work: (items: readonly Item[]) => Promise<void>): Promise<void> {
    if (this.isUsable) await this.#deeds.run(() => work(this.items));
  }

  drop(id: string): void {
    this.items = this.items.filter((item) => item.id !== id);
  }
}
