/*
 * Manages the scripts on offer and gives each buyer the text that they ordered, even after the
 * author has replaced it. Before `offer` overwrites a script, `keepText` stores the old text with
 * the ids of its orders. Reading goes the other way: `orderedText` finds the visitor's order and
 * lays the matching text over the current script. The stored script itself holds only the latest
 * text.
 */
import { randomUUID } from "node:crypto";
import type { Account } from "../people/Accounts";
import { Refusal } from "../Refusal";
import type { Collection, Store } from "../store";
import type { Market } from "./Market";
import type { Shop } from "./Shop";
import {
  type FormerText,
  LISTED,
  listed,
  type ListedScript,
  type MarketScript,
  type ScriptDetails,
} from "./MarketScript";

type Sorting = "createdAt" | "price" | "rating" | "downloadCount";

export class MarketScripts {
  private readonly scripts: Collection<MarketScript>;
  private readonly listed: () => ListedScript[];
  private readonly formerTexts: Collection<FormerText>;

  constructor(
    private readonly store: Store,
    private readonly clock: () => number,
    private readonly market: Market,
    private readonly shop: Shop,
  ) {
    this.scripts = store.collection("market_scripts");
    this.listed = this.scripts.listing(LISTED);
    this.formerTexts = store.collection("former_market_texts");
  }

  shownTo(
    visitor: Account | undefined,
    genre: string | undefined,
    by: Sorting,
    direction: 1 | -1,
  ): ListedScript[] {
    return this.market
      .shownTo(visitor, this.listed())
      .map((script) => {
        // Replaces the text before the filter by genre, so a buyer finds the script under the
        // genre it had when ordered. Scripts that sort equal keep the reversed order.
        const former = this.orderedText(script, visitor);
        return former ? listed({ ...script, ...former }) : script;
      })
      .filter((script) => !genre || script.genre === genre)
      .toReversed()
      .toSorted((one, other) => direction * (one[by] - other[by]));
  }

  find(id: string, visitor: Account | undefined): MarketScript {
    return this.market.find(this.scripts, id, visitor);
  }

  /** The offer that the author made from one of their own scripts, even if it is hidden. */
  madeFrom(projectId: string, authorId: string): ListedScript | undefined {
    // This check is quicker than the search below.
    if (this.scripts.count("projectId", projectId) === 0) return undefined;
    return this.listed().find(
      (script) => script.projectId === projectId && script.ownerId === authorId,
    );
  }

  view(id: string, visitor: Account | undefined): MarketScript {
    const script = this.find(id, visitor);
    const viewed = { ...script, viewCount: script.viewCount + 1 };
    // Stores the script before the ordered text is laid over it. Otherwise one visitor's old text
    // would overwrite the current one for everybody.
    this.store.ifRoom(() => this.scripts.put(viewed));
    return this.asOrdered(viewed, visitor);
  }

  download(id: string, person: Account): MarketScript {
    const script = this.find(id, person);
    // `find` also accepts visitors who merely see a public script, so the right to use it is
    // checked separately.
    if (!this.market.mayUse(script, person)) throw new Refusal(403, "购买后才能导入剧本");
    const taken = { ...script, downloadCount: script.downloadCount + 1 };
    this.store.ifRoom(() => this.scripts.put(taken));
    return this.asOrdered(taken, person);
  }

  offer(author: Account, details: ScriptDetails): MarketScript {
    const now = this.clock();
    const known = details.projectId && this.madeFrom(details.projectId, author.id);
    // `madeFrom` returns an entry without contents, and `keepText` needs the whole script.
    const former = known && this.scripts.get(known.id);
    // Comes before `keepText`, so orders cancelled over the price no longer count and no text is
    // kept for them.
    if (former && former.price !== details.price) this.shop.closeOrders(former);
    if (former) this.keepText(former);
    // The order of the spreads matters. A former offer overrides the fresh id, counters and
    // creation time, then the new details override its text. An offer that was withdrawn comes
    // back under its old id.
    return this.put({
      id: randomUUID(),
      ownerId: author.id,
      rating: 0,
      ratingCount: 0,
      downloadCount: 0,
      viewCount: 0,
      createdAt: now,
      ...former,
      ...details,
      isWithdrawn: false,
      updatedAt: now,
    });
  }

  /** Deletes the offer, or only hides it if somebody has bought it or has an open order. */
  withdraw(id: string, author: Account): void {
    const script = this.market.findOwn(this.scripts, id, author);
    // An open order counts as sold too, since its buyer may still pay and must then find the
    // script.
    if (this.shop.isSold(script)) this.put({ ...script, isPublic: false, isWithdrawn: true });
    else this.scripts.delete(id);
  }

  private keepText(script: MarketScript): void {
    const { title, description, genre, tags, coverUrl, content } = script;
    const former = this.formerTexts.where("scriptId", script.id);
    // An order belongs to the first text kept for it. If it was placed for text A and the author
    // then offers B and C, the second replacement finds it served and does not tie it to B.
    const isServed = new Set(former.flatMap(({ orderIds }) => orderIds));
    const orderIds = this.shop.ordersFor(script).filter((id) => !isServed.has(id));
    if (orderIds.length === 0) return;
    const text = { title, description, genre, tags, coverUrl, content };
    this.formerTexts.put({ id: randomUUID(), scriptId: script.id, orderIds, text });
  }

  private asOrdered(script: MarketScript, visitor: Account | undefined): MarketScript {
    return { ...script, ...this.orderedText(script, visitor) };
  }

  /** The text that the visitor ordered, if the author has replaced it since. */
  private orderedText(script: ListedScript | MarketScript, visitor: Account | undefined) {
    // Most of the cost lies in looking up orders, so scripts without any kept text leave early.
    if (!visitor || this.formerTexts.count("scriptId", script.id) === 0) return undefined;
    const orderId = this.shop.orderOf(visitor, script);
    const texts = orderId ? this.formerTexts.where("scriptId", script.id) : [];
    const former = texts.find(({ orderIds }) => orderIds.includes(orderId!));
    // Clears the cover first, so that a newer cover does not show through when the kept text has
    // none.
    return former && { coverUrl: undefined, ...former.text };
  }

  private put(script: MarketScript): MarketScript {
    this.scripts.put(script);
    return script;
  }
}
