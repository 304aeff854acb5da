/*
 * Holds the tier and billing period chosen on the membership page and carries out the purchase.
 * The selectors write their choices here, `buy` turns them into a `Purchase` for `pay`, and the
 * boolean it resolves to tells the page whether to move on. What the person already owns is read
 * from the shared `ownMembership`.
 */
import { makeAutoObservable } from "mobx";
import { type BillingPeriod, getH5PayUrl } from "../../api/orders";
import { ownMembership } from "../../services/ownMembership";
import { pay } from "../../services/payment/pay";
import type { Purchase } from "../../services/payment/Purchase";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { UrlOpen } from "../../ui/UrlOpen";
import { PERIODS, type SoldTier, type Tier, tierOf } from "./tiers";

const MONTHS: Record<BillingPeriod, number> = { month: 1, quarter: 3, year: 12 };

export class MemberController {
  /**
   * Stays undefined until a card is picked, so `tier` follows `ownMembership` as it changes: a
   * valid membership shows its own tier, otherwise "pro" is preselected.
   */
  private tierId: Tier["id"] | undefined = undefined;
  period: BillingPeriod = "year";

  constructor() {
    makeAutoObservable(this);
  }

  get tier(): Tier {
    const { isValid, tier } = ownMembership;
    return tierOf(this.tierId ?? (isValid ? tier : "pro"));
  }

  onOpen(): void {
    void ownMembership.refresh();
  }

  selectTier({ id }: Tier): void {
    this.tierId = id;
  }

  selectPeriod(period: BillingPeriod): void {
    this.period = period;
  }

  async buy(): Promise<boolean> {
    const { tier, period } = this;
    if (tier.id === "free") return false;
    const end = await pay(purchaseOf(tier, period));
    // An overdue result gets its own notice, then still falls through to the next check and
    // returns false.
    if (end === "overdue")
      CustomSnackBar.showNotice("提示", "支付结果查询超时，到账后会员将自动开通");
    if (end !== "paid") return false;
    await ownMembership.refresh();
    return true;
  }
}

/** A lower tier begins only when the present one ends. */
function gainOf({ id, name }: SoldTier): string {
  const { isValid, tier } = ownMembership;
  // With a valid enterprise membership, buying pro gives the waiting text. Going from pro to
  // enterprise, or renewing the same tier, gives the activation text.
  const isWaiting = isValid && tier === "enterprise" && id === "pro";
  return isWaiting ? `${name}将在${tierOf(tier).name}到期后开始` : "购买成功！正在激活会员...";
}

function purchaseOf(tier: SoldTier, period: BillingPeriod): Purchase {
  const { id, name, offers } = tier;
  return {
    title: `${name} ${PERIODS[period]}`,
    price: offers[period].price,
    methods: ["wechat", "alipay", "paypal"],
    gain: gainOf(tier),
    gainMs: 2000,
    async order(method, once) {
      const { orderId, url, amount } = await getH5PayUrl(id, period, method, once);
      const term = { tier: id, months: MONTHS[period] };
      return { orderId, amount, term, open: () => UrlOpen.openUrl(url) };
    },
  };
}
