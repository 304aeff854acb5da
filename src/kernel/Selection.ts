import { makeAutoObservable, observableRef } from "mobx";
import { OneAtATime } from "./OneAtATime";

/** What a person chooses among the items of a list, to do something with all of it. */
export class Selection<Item extends { readonly id: string }> {
  /** Whether a tap on an item chooses it now. */
  isOn = false;
  /** In the order of choosing. */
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

  /** Where only one can be chosen, another takes its place. False when there is no room for more. */
  toggle(item: Item): boolean {
    if (this.has(item)) this.drop(item.id);
    else if (this.most === 1) this.items = [item];
    else if (this.items.length < this.most) this.items = [...this.items, item];
    else return false;
    return true;
  }

  /** Whether something can be done with what is chosen now. */
  get isUsable(): boolean {
    return this.items.length > 0 && !this.#deeds.isBusy;
  }

  /** Does something with all that is chosen. Another tap meanwhile does nothing. */
  async use(work: (items: readonly Item[]) => Promise<void>): Promise<void> {
    if (this.isUsable) await this.#deeds.run(() => work(this.items));
  }

  /** For an item that is gone. */
  drop(id: string): void {
    this.items = this.items.filter((item) => item.id !== id);
  }
}
