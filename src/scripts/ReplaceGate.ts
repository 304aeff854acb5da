import { makeAutoObservable, observable, runInAction, when } from "mobx";
import type { EpisodeModel } from "../api/scripts/EpisodeModel";
import type { ScriptModel } from "../api/scripts/ScriptModel";
import type { PageEntry } from "../kernel/PageEntry";
import { pages } from "../kernel/PageStack";
import { CustomSnackBar } from "../ui/CustomSnackBar";
import { askToReplace } from "./askToReplace";
import { type Belongings, lossesBetween, namesOf } from "./losses";
import { scriptPage } from "./scriptPages";

/** Stands before whatever is to take the place of something in a script, and asks its person about that. */
export class ReplaceGate {
  readonly #script: () => ScriptModel;
  readonly #viewers = observable.set<PageEntry>([], { deep: false });
  /** While nothing goes on before the answer. */
  isAsking = false;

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
   * Whether the script may become the `next` one. Its person is asked, once they look at it, if more would be
   * lost by that than they have `agreed` to before: that grows with their answer.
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
        // The script may be another one by then.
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
 * The episode that holds all of the `belongings`, if there is one: the question then names it. An outline is
 * the whole script's.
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
