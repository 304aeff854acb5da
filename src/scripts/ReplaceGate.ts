/*
 * Holds back a new version of a script until the person accepts what it would lose. Pages that
 * show the script register with showOn. opensFor compares the two versions, calls the person with
 * a notice if none of these pages is on top, and asks once one is. Every round begins with the
 * present script, since it may change during a wait.
 */
import { makeAutoObservable, observable, runInAction, when } from "mobx";
import type { EpisodeModel } from "../api/scripts/EpisodeModel";
import type { ScriptModel } from "../api/scripts/ScriptModel";
import type { PageEntry } from "../kernel/PageEntry";
import { pages } from "../kernel/PageStack";
import { CustomSnackBar } from "../ui/CustomSnackBar";
import { askToReplace } from "./askToReplace";
import { type Belongings, lossesBetween, namesOf } from "./losses";
import { scriptPage } from "./scriptPages";

export class ReplaceGate {
  readonly #script: () => ScriptModel;
  /**
   * Shallow, so that the set holds the pages themselves and isOnShow can look up the top page by
   * identity.
   */
  readonly #viewers = observable.set<PageEntry>([], { deep: false });
  isAsking = false;

  constructor(script: () => ScriptModel) {
    this.#script = script;
    makeAutoObservable(this);
  }

  showOn(page: PageEntry): () => void {
    this.#viewers.add(page);
    return () => void this.#viewers.delete(page);
  }

  get isOnShow(): boolean {
    const { topPage } = pages;
    return topPage !== undefined && this.#viewers.has(topPage);
  }

  /**
   * Tells whether the script may become the `next` one. If it would lose more than is `agreed`, waits until
   * the person sees the script, asks them, and adds what they accept to `agreed`.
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
        await when(() => this.isOnShow);
        continue;
      }
      // Without `agreed`, so the question covers everything that would go, even what was accepted
      // before.
      const losses = lossesBetween(script, following);
      const isWanted = await this.askAbout(losses, script);
      // After a yes the loop compares again, as the script may have changed meanwhile. Without an
      // answer (undefined) it goes on only if the page is no longer on show, and then calls the
      // person again.
      if (isWanted) for (const name of namesOf(losses)) agreed.add(name);
      else if (isWanted === false || this.isOnShow) return false;
    }
  }

  private async askAbout(losses: Belongings, script: ScriptModel): Promise<boolean | undefined> {
    this.isAsking = true;
    const isWanted = await askToReplace(losses, episodeWith(losses, script));
    // After an await the code is outside any action, so this change needs its own.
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

function episodeWith(belongings: Belongings, script: ScriptModel): EpisodeModel | undefined {
  if ([...belongings.values()].some(({ kind }) => kind === "outline")) return undefined;
  // Comparing a script that has just this episode with one that has none gives the losses that
  // belong to the episode. It fits if these include every name at stake.
  return script.episodes.find((episode) => {
    const own = lossesBetween(
      script.copyWith({ episodes: [episode] }),
      script.copyWith({ episodes: [] }),
    );
    const names = namesOf(own);
    return namesOf(belongings).every((name) => names.includes(name));
  });
}
