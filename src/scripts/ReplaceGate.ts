import { makeAutoObservable, observable, runInAction, when } from "mobx";
import type { EpisodeModel } from "../api/scripts/EpisodeModel";
import type { ScriptModel } from "../api/scripts/ScriptModel";
import type { PageEntry } from "../kernel/PageEntry";
import { pages } from "../kernel/PageStack";
import { CustomSnackBar } from "../ui/CustomSnackBar";
import { askToReplace } from "./askToReplace";
import { type Belongings, lossesBetween, namesOf } from "./losses";
import { scriptPage } from "./scriptPages";

/**
 * Decides whether new content may replace parts of a script, and asks the person first if something would be
 * lost.
 */
export class ReplaceGate {
  readonly #script: () => ScriptModel;
  readonly #viewers = observable.set<PageEntry>([], { deep: false });
  /** Whether the question is open. The replacement waits for its answer. */
  isAsking = false;

  constructor(script: () => ScriptModel) {
    this.#script = script;
    makeAutoObservable(this);
  }

  /** Registers a page that shows the script. Returns a function that removes the page again. */
  showOn(page: PageEntry): () => void {
    this.#viewers.add(page);
    return () => void this.#viewers.delete(page);
  }

  /** Whether the person is looking at the script now. */
  get isOnShow(): boolean {
    const { topPage } = pages;
    return topPage !== undefined && this.#viewers.has(topPage);
  }

  /**
   * Tells whether the script may be replaced by the `next` one. If more would be lost than the person has
   * `agreed` to, they are asked as soon as they look at the script. What they accept is added to `agreed`.
   */
  async opensFor(
    next: (script: ScriptModel) => ScriptModel,
    agreed = new Set<string>(),
  ): Promise<boolean> {
    while (true) {
      const script = this.#script();
      const following = next(script);
      if (lossesBetween(script, following, agreed).size === 0) return true;
      if (!this.isOnShow) {
        this.callPerson(script);
        // The script may have changed by then, so the loop works out the losses again.
        await when(() => this.isOnShow);
        continue;
      }
      const losses = lossesBetween(script, following);
      const isWanted = await this.askAbout(losses, script);
      if (isWanted) for (const name of namesOf(losses)) agreed.add(name);
      else if (isWanted === false || this.isOnShow) return false;
    }
  }

  private async askAbout(losses: Belongings, script: ScriptModel): Promise<boolean | undefined> {
    this.isAsking = true;
    const isWanted = await askToReplace(losses, episodeWith(losses, script));
    runInAction(() => (this.isAsking = false));
    return isWanted;
  }

  private callPerson({ id, title }: ScriptModel): void {
    CustomSnackBar.showNotice(
      title || "剧本创作",
      "新内容会替换现有的，等您确认",
      () => void scriptPage.open({ scriptId: id }),
    );
  }
}

/**
 * The episode that contains all of the `belongings`, so that the question can name it. Undefined if there is
 * none, or if an outline would be lost, which belongs to the whole script.
 */
function episodeWith(belongings: Belongings, script: ScriptModel): EpisodeModel | undefined {
  if ([...belongings.values()].some(({ kind }) => kind === "outline")) return undefined;
  return script.episodes.find((episode) => {
    const own = lossesBetween(
      script.copyWith({ episodes: [episode] }),
      script.copyWith({ episodes: [] }),
    );
    const names = namesOf(own);
    return namesOf(belongings).every((name) => names.includes(name));
  });
}
