import { randomUUID } from "node:crypto";
import type { Account } from "../people/Accounts";
import { Refusal } from "../Refusal";
import type { Collection, Store } from "../store";
import type { Market } from "./Market";
import type { Shop } from "./Shop";
import type { MarketScript, ScriptDetails } from "./MarketScript";

type Sorting = "createdAt" | "price" | "rating" | "downloadCount";

/** The scripts that people put on offer. */
export class MarketScripts {
  private readonly scripts: Collection<MarketScript>;

  constructor(
    store: Store,
    private readonly clock: () => number,
    private readonly market: Market,
    private readonly shop: Shop,
  ) {
    this.scripts = store.collection("market_scripts");
  }

  /**
   * What is on offer, and what the visitor bought before it was withdrawn: they find it nowhere else.
   * Of a genre or of all, sorted by one of their numbers; of equals the newest first.
   */
  shownTo(
    visitor: Account | undefined,
    genre: string | undefined,
    by: Sorting,
    direction: 1 | -1,
  ): MarketScript[] {
    return this.scripts
      .all()
      .filter((script) => !genre || script.genre === genre)
      .filter((script) => script.isPublic || this.market.hasBought(visitor, script))
      .toReversed()
      .toSorted((one, other) => direction * (one[by] - other[by]));
  }

  find(id: string, visitor: Account | undefined): MarketScript {
    return this.market.find(this.scripts, id, visitor);
  }

  /** The latest that the author has put on offer from one of their scripts. */
  offerOf(authorId: string, projectId: string): MarketScript | undefined {
    return this.scripts
      .where("projectId", projectId)
      .findLast(({ ownerId, isPublic }) => ownerId === authorId && isPublic);
  }

  /** As `find`, for somebody who looks at the script's page. */
  view(id: string, visitor: Account | undefined): MarketScript {
    const script = this.find(id, visitor);
    return this.put({ ...script, viewCount: script.viewCount + 1 });
  }

  /** The whole script, for its author and for buyers. */
  download(id: string, person: Account): MarketScript {
    const script = this.find(id, person);
    if (!this.market.mayUse(script, person)) throw new Refusal(403, "购买后才能导入剧本");
    return this.put({ ...script, downloadCount: script.downloadCount + 1 });
  }

  add(author: Account, details: ScriptDetails): MarketScript {
    const now = this.clock();
    return this.put({
      ...details,
      id: randomUUID(),
      ownerId: author.id,
      rating: 0,
      ratingCount: 0,
      downloadCount: 0,
      viewCount: 0,
      createdAt: now,
      updatedAt: now,
    });
  }

  /** Whoever paid for it can still read it. */
  withdraw(id: string, author: Account): void {
    const script = this.market.findOwn(this.scripts, id, author);
    if (this.shop.isSold(script)) this.put({ ...script, isPublic: false, isWithdrawn: true });
    else this.scripts.delete(id);
  }

  private put(script: MarketScript): MarketScript {
    this.scripts.put(script);
    return script;
  }
}
