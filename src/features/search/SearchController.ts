import { makeAutoObservable, observableRef } from "mobx";
import { session } from "../../api/Session";
import { bestEffort } from "../../kernel/bestEffort";
import { Scope } from "../../kernel/Scope";
import { SearchHistoryStore } from "../../saved/SearchHistoryStore";
import { SearchHistoryDeleteDialog } from "../../ui/SearchHistoryDeleteDialog";
import type { SearchKind } from "./searchKinds";
import { SearchResults } from "./SearchResults";

export interface KeptSearch {
  readonly keyword: string;
  readonly tab: number;
  readonly personId: string | undefined;
}

export class SearchController {
  readonly scope = new Scope();
  readonly history: SearchHistoryStore;
  text = "";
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
    // The search works even if the history can't be stored, as on a full disk.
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

  private changePerson(): void {
    const wasGuest = !this.#personId;
    this.#personId = session.currentUser?.id;
    if (!wasGuest) this.type("");
    else if (this.results) this.search();
  }
}
