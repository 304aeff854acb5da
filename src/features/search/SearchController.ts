import { makeAutoObservable, observableRef } from "mobx";
import { session } from "../../api/Session";
import { bestEffort } from "../../kernel/bestEffort";
import { Scope } from "../../kernel/Scope";
import { SearchHistoryStore } from "../../saved/SearchHistoryStore";
import { SearchHistoryDeleteDialog } from "../../ui/SearchHistoryDeleteDialog";
import type { SearchKind } from "./searchKinds";
import { SearchResults } from "./SearchResults";

/** What a reload finds again, if it is for the same person. */
export interface KeptSearch {
  readonly keyword: string;
  readonly tab: number;
  readonly personId: string | undefined;
}

/** Shows what was searched for lately, or what the last search found. */
export class SearchController {
  readonly scope = new Scope();
  readonly history: SearchHistoryStore;
  text = "";
  /** None while the person types. */
  results: SearchResults | undefined = undefined;
  tab = 0;
  private isEditingHistory = false;

  #personId = session.currentUser?.id;

  constructor(
    readonly kind: SearchKind,
    private readonly former: Partial<KeptSearch> = {},
  ) {
    this.history = new SearchHistoryStore(kind.historyKey);
    makeAutoObservable(this, { kind: false, results: observableRef }, { autoBind: true });
  }

  onOpen(): void {
    const { keyword, tab = 0, personId } = this.former;
    if (keyword && personId === this.#personId) {
      this.tab = tab;
      this.search(keyword);
    }
    this.scope.add(session.onPersonChange(() => this.changePerson()));
    this.scope.add(() => this.results?.close());
  }

  /** Whether a tap may take single words out of the history. */
  get isEditing(): boolean {
    return this.isEditingHistory && this.history.keywords.length > 0;
  }

  get kept(): KeptSearch | undefined {
    if (!this.results) return undefined;
    return { keyword: this.results.keyword, tab: this.tab, personId: session.currentUser?.id };
  }

  type(text: string): void {
    this.text = text;
    this.results?.close();
    this.results = undefined;
  }

  search(text = this.text): void {
    const keyword = text.trim();
    if (!keyword) return;
    this.type(keyword);
    this.isEditingHistory = false;
    this.results = new SearchResults(keyword, this.kind);
    // A full disk is no reason not to search.
    bestEffort(this.history.add(keyword));
  }

  selectTab(tab: number): void {
    this.tab = tab;
  }

  editHistory(isEditing: boolean): void {
    this.isEditingHistory = isEditing;
  }

  forget(keyword: string): void {
    bestEffort(this.history.remove(keyword));
  }

  async forgetAll(): Promise<void> {
    const once = await SearchHistoryDeleteDialog.show();
    if (!once) return;
    bestEffort(this.history.clear(once));
    this.editHistory(false);
  }

  /** Who logs in goes on with the same search. Nobody else sees what somebody searched for. */
  private changePerson(): void {
    const wasGuest = !this.#personId;
    this.#personId = session.currentUser?.id;
    if (!wasGuest) this.type("");
    else if (this.results) this.search();
  }
}
