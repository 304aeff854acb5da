/*
 * Keeps one paged list of scripts per genre and remembers which genre is selected. The page shows
 * a list and thereby starts it; from then on the controller reloads it when the person changes or
 * catches it up when the cart shrinks. Lists still in the state "new" are left alone.
 */
import { makeAutoObservable, reaction } from "mobx";
import { messageOf } from "../../api/ApiError";
import { fetchScripts, MARKET_GENRES, type ScriptMarketItem } from "../../api/scriptMarket";
import { PagedList } from "../../kernel/PagedList";
import { Scope } from "../../kernel/Scope";
import { marketScriptPage } from "../../services/market/marketScriptPage";
import { followPurchases } from "../../services/market/followPurchases";
import { CustomSnackBar } from "../../ui/CustomSnackBar";

const GENRES = ["全部", ...MARKET_GENRES];

const listOf = (genre: string) => ({
  genre,
  scripts: new PagedList<ScriptMarketItem>((page) => fetchScripts(page, genre)),
});

export class MarketController {
  readonly scope = new Scope();
  readonly genres = GENRES;
  selectedGenre = "全部";
  readonly lists = GENRES.map(listOf);

  constructor() {
    makeAutoObservable(this, { scope: false, lists: false });
  }

  onOpen(): void {
    followPurchases(this.scope, {
      personChanged: () => this.shownLists.forEach((list) => void list.restart()),
      cartShrunk: () => this.catchUp(),
    });
    // The effect runs when the text changes, which includes switching to a genre whose list has
    // failed. The scope ends the reaction.
    this.scope.add(
      reaction(
        () => this.problem,
        (problem) => problem && CustomSnackBar.showCenterToast(`加载剧本列表失败: ${problem}`),
      ),
    );
  }

  catchUp(): void {
    for (const list of this.shownLists) void list.catchUp();
  }

  select(index: number): void {
    // An index outside the genres keeps the current selection, so selectedGenre stays one of
    // GENRES.
    this.selectedGenre = GENRES[index] ?? this.selectedGenre;
  }

  async open(known: ScriptMarketItem): Promise<void> {
    const withdrawn = await marketScriptPage.open<string>({ scriptId: known.id, known });
    // A script can be in the list of its genre and in 全部, so its id is removed from all lists.
    if (withdrawn) for (const { scripts } of this.lists) scripts.remove(withdrawn);
  }

  private get problem(): string | undefined {
    // The lookup can't miss, because lists and selectedGenre both come from GENRES.
    const { error } = this.lists.find(({ genre }) => genre === this.selectedGenre)!.scripts;
    return error ? messageOf(error) : undefined;
  }

  /** Each of the other lists loads when it is first shown. */
  private get shownLists() {
    return this.lists.map(({ scripts }) => scripts).filter(({ state }) => state !== "new");
  }
}
