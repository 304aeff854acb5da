import { makeAutoObservable } from "mobx";
import { type BillingPeriod, getH5PayUrl } from "../../api/orders";
import { memberService } from "../../services/MemberService";
import { pay } from "../../services/payment/pay";
import type { Purchase } from "../../services/payment/Purchase";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { UrlOpen } from "../../ui/UrlOpen";
import { PERIODS, type SoldTier, type Tier, tierOf } from "./tiers";

/** Which membership the person looks at, and the way to it. */
export class MemberController {
  private tierId: Tier["id"] = "pro";
  period: BillingPeriod = "year";

  constructor() {
    makeAutoObservable(this);
  }

  get tier(): Tier {
    return tierOf(this.tierId);
  }

  onOpen(): void {
    void memberService.refresh();
  }

  selectTier({ id }: Tier): void {
    this.tierId = id;
  }

  selectPeriod(period: BillingPeriod): void {
    this.period = period;
  }

  /** Answers whether the membership has begun. */
  async buy(): Promise<boolean> {
    const { tier, period } = this;
    if (tier.id === "free") return false;
    const end = await pay(purchaseOf(tier, period));
    if (end === "overdue")
      CustomSnackBar.showNotice("提示", "支付结果查询超时，到账后会员将自动开通");
    if (end !== "paid") return false;
    // What the server doesn't tell now, the next page asks for again.
    await memberService.refresh();
    return true;
  }
}

function purchaseOf({ id, name, offers }: SoldTier, period: BillingPeriod): Purchase {
  return {
    title: `${name} ${PERIODS[period]}`,
    price: offers[period].price,
    methods: ["wechat", "alipay", "paypal"],
    gain: `${name}会员已开通`,
    async order(method, once) {
      const { orderId, url, amount } = await getH5PayUrl(id, period, method, once);
      return { orderId, amount, open: () => UrlOpen.openUrl(url) };
    },
  };
}
