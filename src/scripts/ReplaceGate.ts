import { makeAutoObservable, observable, when } from "mobx";
import type { ScriptModel } from "../api/scripts/ScriptModel";
import type { PageEntry } from "../kernel/PageEntry";
import { pages } from "../kernel/PageStack";
import { CustomSnackBar } from "../ui/CustomSnackBar";
import { askToReplace } from "./askToReplace";
import { lossesBetween, namesOf } from "./losses";
import { scriptPage } from "./scriptPages";

/** Stands before whatever is to take the place of something in a script, and asks its person about that. */
export class ReplaceGate {
  readonly #script: () => ScriptModel;
  readonly #viewers = observable.set<PageEntry>([], { deep: false });

  constructor(script: () => ScriptModel) {
    this.#script = script;
    makeAutoObservable(this);
  }

  /** To be called by each page that shows the script. Gives a function for the end of it. */
  showOn(page: PageEntry): () => void {
    this.#viewers.add(page);
    return () => void this.#viewers.delete(page);
  }

  /** Whether its person looks at the script now. */
  get isOnShow(): boolean {
    const { topPage } = pages;
    return topPage !== undefined && this.#viewers.has(topPage);
  }

  /**
   * Whether the script may become the `next` one. What would be lost by that its person is asked about, once
   * they look at it, but for what they have `agreed` to lose before: that grows with their answer.
   */
  async opensFor(
    next: (script: ScriptModel) => ScriptModel,
    agreed = new Set<string>(),
  ): Promise<boolean> {
    while (true) {
      const script = this.#script();
      const losses = lossesBetween(script, next(script), agreed);
      if (losses.size === 0) return true;
      if (!this.isOnShow) {
        this.callPerson(script);
        // The script may be another one by then.
        await when(() => this.isOnShow);
        continue;
      }
      const isWanted = await askToReplace(losses);
      if (isWanted) for (const name of namesOf(losses)) agreed.add(name);
      else if (isWanted === false || this.isOnShow) return false;
    }
  }

  private callPerson({ id, title }: ScriptModel): void {
    CustomSnackBar.showNotice(
      title || "剧本创作",
      "新内容会替换现有的，等您确认",
      () => void scriptPage.open({ scriptId: id }),
    );
  }
}
