/*
 * Records who has obtained which ware, and derives from this who may see, use or edit it.
 * `handOver` is the one place that adds a purchase, under a key built from buyer and ware. The
 * other methods look up that key or search by ware. They take the wares themselves from the
 * caller, so scripts and faces share the same rules.
 */
import type { Account } from "../people/Accounts";
import type { Wallet } from "../economy/Wallet";
import { RateLimit } from "../people/RateLimit";
import type { Relations } from "../people/Relations";
import { Refusal } from "../Refusal";
import type { Collection, Store } from "../store";

export interface Ware {
  readonly id: string;
  readonly ownerId: string;
  /** Buyers keep the ware in any case. */
  readonly isPublic: boolean;
  /** Whether its maker has deleted the ware. Then only its buyers still have it. */
  readonly isWithdrawn?: boolean;
  /** The price in yuan. */
  readonly price: number;
}

interface Purchase {
  readonly id: string;
  readonly buyerId: string;
  readonly wareId: string;
  readonly orderId: string;
  readonly createdAt: number;
}

type Visitor = Pick<Account, "id"> | undefined;

/** The points that a seller gets for each yuan, by the rate of the smallest recharge. */
const POINTS_PER_YUAN = 10;

const MOST_OFFERS_AN_HOUR = 100;
const HOUR_MS = 60 * 60_000;

export class Market {
  private readonly purchases: Collection<Purchase>;
  /** Limits how many scripts and faces one person may offer. */
  readonly pace: RateLimit;

  constructor(
    private readonly store: Store,
    private readonly clock: () => number,
    private readonly wallet: Wallet,
    private readonly relations: Relations,
  ) {
    this.purchases = store.collection("purchases");
    this.pace = new RateLimit(MOST_OFFERS_AN_HOUR, HOUR_MS, "上架过于频繁，请稍后再试", clock);
  }

  /**
   * A missing ware and one closed to the visitor give the same 404. An author gets through to a
   * private ware by `mayUse`, which `shownTo` does not consult.
   */
  find<T extends Ware>(wares: Collection<T>, id: string, visitor: Account | undefined): T {
    const ware = wares.get(id);
    if (ware && (this.mayUse(ware, visitor) || this.shownTo(visitor, [ware]).length > 0))
      return ware;
    throw new Refusal(404, "内容不存在或已下架");
  }

  shownTo<T extends Ware>(visitor: Visitor, wares: readonly T[]): T[] {
    // Stays undefined for a guest, so no owner is filtered out. For others, a purchase outweighs
    // both a hidden owner and a private ware.
    const hidden = visitor && this.relations.hiddenFrom(visitor.id);
    return wares.filter(
      (ware) => (ware.isPublic && !hidden?.has(ware.ownerId)) || this.hasBought(visitor, ware),
    );
  }

  findOwn<T extends Ware>(wares: Collection<T>, id: string, caller: Account): T {
    const ware = this.find(wares, id, caller);
    // Needed because `find` also lets through buyers and visitors of public wares.
    if (ware.ownerId !== caller.id) throw new Refusal(403, "只能修改自己的内容");
    return ware;
  }

  /**
   * Withdrawing a ware ends its maker's own use, but not that of its buyers.
   */
  mayUse(ware: Ware, visitor: Visitor): boolean {
    if (!visitor) return false;
    return (ware.ownerId === visitor.id && !ware.isWithdrawn) || this.hasBought(visitor, ware);
  }

  hasBought(buyer: Visitor, ware: Ware): boolean {
    return buyer !== undefined && this.purchases.get(idOf(buyer.id, ware.id)) !== undefined;
  }

  sales(ware: Ware): number {
    return this.purchases.where("wareId", ware.id).length;
  }

  buyersOf(ware: Ware): string[] {
    return this.purchases.where("wareId", ware.id).map(({ buyerId }) => buyerId);
  }

  ordersOf(ware: Ware): string[] {
    return this.purchases.where("wareId", ware.id).map(({ orderId }) => orderId);
  }

  orderOf(buyer: Account, ware: Ware): string | undefined {
    return this.purchases.get(idOf(buyer.id, ware.id))?.orderId;
  }

  handOver(
    buyerId: string,
    { wareId, sellerId }: { wareId: string; sellerId: string },
    orderId: string,
    yuan: number,
    title: string,
  ): void {
    const id = idOf(buyerId, wareId);
    // A repeated delivery ends here, so the seller is not paid twice.
    if (this.purchases.get(id)) return;
    // Rounds down: 9.9 yuan give 99 points, and 0.05 yuan give 0, for which no earning is entered.
    const points = Math.floor(yuan * POINTS_PER_YUAN);
    // Joins the earning and the purchase, so that neither is kept without the other.
    this.store.transaction(() => {
      if (points > 0) this.wallet.earn(sellerId, "points", points, `售出「${title}」`);
      this.purchases.put({ id, buyerId, wareId, orderId, createdAt: this.clock() });
    });
  }
}

function idOf(buyerId: string, wareId: string): string {
  return `${buyerId}:${wareId}`;
}
