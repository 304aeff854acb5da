import { makeAutoObservable } from "mobx";
import { bestEffort } from "../kernel/bestEffort";
import { type Marks, type News, type Send, Toggle } from "../kernel/Toggle";
import { GStorage } from "../storage/GStorage";
import { ownedKey } from "../storage/owned";
import { session } from "./Session";

/** The most marks in one stored list. The oldest are dropped first. */
const MOST = 5000;

/** Makes the toggle for one kind of mark that the signed-in person sets, such as follows. */
export function createOwnToggle<Details extends unknown[]>(
  name: string,
  send: Send<Details>,
): Toggle<Details> {
  const toggle = new Toggle(new OwnMarks(name), send);
  session.onPersonChange(() => toggle.clear());
  return toggle;
}

class OwnMarks implements Marks {
  constructor(private readonly name: string) {
    makeAutoObservable(this);
  }

  has(id: string): boolean {
    return this.ids.has(id);
  }

  take(news: News): void {
    const { ids } = this;
    const changes = new Map(news.filter(([id, isOn]) => ids.has(id) !== isOn));
    if (changes.size === 0) return;
    const added = [...changes.keys()].filter((id) => changes.get(id));
    const edit = (former: string[] = []) =>
      [...former.filter((id) => !changes.has(id)), ...added].slice(-MOST);
    bestEffort(GStorage.localCache.change(this.key, edit));
  }

  private get key(): string {
    return ownedKey(this.name, session.currentUser?.id);
  }

  private get ids(): ReadonlySet<string> {
    return new Set(GStorage.localCache.get<string[]>(this.key, []));
  }
}
