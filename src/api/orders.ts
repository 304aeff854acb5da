/*
 * Orders points packages and memberships, and tells how an order or a membership stands. Each
 * ordering call takes a `once` key that identifies the purchase, and its reply is checked before
 * anything is returned, so that a reply without a usable address or payment field ends in an
 * `ApiError`. Nothing is remembered between calls: to learn whether a payment went through, the
 * caller keeps the order id and asks for its status.
 */
import { readList, type RecordReader } from "../kernel/RecordReader";
import { ApiError } from "./ApiError";
import { itemsIn } from "./itemsIn";
import { apiAddress, request, requestRecord } from "./request";
import { requestFields } from "./requestFields";

export interface RechargePackage {
  /** The package's id. */
  readonly ruleId: number;
  /** In yuan. */
  readonly price: number;
  /** The points that the buyer gets. */
  readonly points: number;
  /** Whether each person can buy this package only once. */
  readonly isFirst: boolean;
}

/**
 * What is needed to open a payment page and to follow its order afterwards.
 */
interface PayLink {
  readonly orderId: string;
  readonly url: string;
  /** The price that the server asks for, in yuan. */
  readonly amount?: number;
}

/**
 * Every field except `appId` has to be in the reply; otherwise the order call throws.
 */
export interface WeChatPayParameters {
  readonly orderId: string;
  readonly appId?: string;
  readonly partnerId: string;
  readonly prepayId: string;
  readonly packageValue: string;
  readonly nonceStr: string;
  /** In seconds. */
  readonly timestamp: number;
  readonly sign: string;
}

export type OrderStatus = "pending" | "paid" | "cancelled" | "failed";
export type PayMethod = "alipay" | "wechat" | "paypal" | "unionpay" | "apple_pay";
export type PaidTier = "pro" | "enterprise";
export type BillingPeriod = "month" | "quarter" | "year";

/**
 * A chain of memberships in the order in which they apply. A paid one has a `next`, and the chain
 * ends with "free".
 */
export interface Membership {
  readonly tier: PaidTier | "free";
  readonly lastDay?: Date | undefined;
  /** The lower membership that follows this one. */
  readonly next?: Membership;
}

/**
 * Codes that aren't listed, 0 for example, become "pending" in `getOrderStatus`. The brackets are
 * needed because a negative number can't be a bare key.
 */
const STATUSES: Readonly<Record<number, OrderStatus>> = {
  1: "paid",
  2: "cancelled",
  [-1]: "failed",
};

/**
 * The value of a package's `type` that marks it as one that each person can buy once.
 */
const FIRST_RECHARGE = 2;
const MEMBER_PRODUCT = { member_id: 5, member_price_id: "pfm" };

export async function getActivePackages(): Promise<readonly RechargePackage[]> {
  const packages = itemsIn(await request("GET", "/api/v1/points/package/info"));
  // `readPackage` gives a package without an amount the price 0, so this drops those along with
  // any that cost nothing.
  return readList(packages, readPackage).filter(({ price }) => price > 0);
}

/** Orders a package of points, to be paid in the browser. */
export async function getNimboH5PayUrl(ruleId: number, once: string): Promise<PayLink> {
  // Repeating a call with the same `once` gives the order that already exists, so a retry must
  // reuse the key and a new purchase needs a new one.
  const options = { body: { rule_id: ruleId }, once };
  const record = await requestFields("POST", "/api/v1/order/nimbo/h5/url", options);
  return { orderId: required(record, "order_id"), ...readPayPage(record) };
}

/** Orders a membership, to be paid in the browser. */
export async function getH5PayUrl(
  tier: PaidTier,
  period: BillingPeriod,
  method: PayMethod,
  once: string,
): Promise<Partial<PayLink> & Pick<PayLink, "url">> {
  // This order is placed with a GET, so the chosen membership travels in the query instead of a
  // body.
  const query = { ...MEMBER_PRODUCT, tier, period, method };
  const options = { query, once, takesText: true };
  const record = await requestFields("GET", "/api/v1/order/h5/url", options);
  const page = readPayPage(record);
  const orderId = record.filledText("order_id");
  // The id is given only together with a price; if either is missing, the caller gets the address
  // alone and has no order to follow. An amount of 0 still counts as a price, because the test is
  // for `undefined`.
  return orderId && page.amount !== undefined ? { ...page, orderId } : { url: page.url };
}

/** Orders a package of points, to be paid with WeChat. */
export async function getNimboWxAppPayParams(
  ruleId: number,
  once: string,
): Promise<WeChatPayParameters> {
  const options = { body: { rule_id: ruleId }, once };
  const record = await requestFields("POST", "/api/v1/order/app/wxpay", options);
  const timestamp = Number(required(record, "timestamp", "time_stamp", "timeStamp"));
  // Text such as "3" has become the number 3 by now, while "soon" has become NaN and "1.5" has a
  // fraction; both of those are refused.
  if (!Number.isInteger(timestamp)) throw new ApiError("下单失败，请稍后重试");
  return {
    orderId: required(record, "order_id"),
    appId: record.filledText("app_id", "appId"),
    partnerId: required(record, "partner_id", "partnerId"),
    prepayId: required(record, "prepay_id", "prepayId"),
    packageValue: required(record, "package_value", "packageValue", "package"),
    nonceStr: required(record, "nonce_str", "nonceStr"),
    timestamp,
    sign: required(record, "sign"),
  };
}

export async function getOrderStatus(orderId: string): Promise<OrderStatus> {
  const body = { order_id: orderId };
  const record = await requestFields("POST", "/api/v1/order/status", { body });
  // An unknown code counts as not yet decided, so it is never mistaken for a payment or a failure.
  return STATUSES[record.integer("order_status", "status")] ?? "pending";
}

export async function getMembership(): Promise<Membership> {
  return readMembership(await requestRecord("GET", "/api/v1/user/membership"));
}

/**
 * Calls itself for the membership that follows. An enterprise record with a pro record in `next`
 * becomes enterprise, then pro, then free.
 */
function readMembership(record: RecordReader): Membership {
  const tier = record.text("tier");
  // This ends the recursion. Any other tier, also a missing one, counts as free, and its date and
  // successor are left out.
  if (tier !== "pro" && tier !== "enterprise") return { tier: "free" };
  return { tier, lastDay: record.date("expires_at"), next: readMembership(record.inner("next")) };
}

function readPackage(record: RecordReader): RechargePackage {
  return {
    ruleId: record.integer("id"),
    price: record.optionalNumber("amount") ?? 0,
    points: record.integer("final_points"),
    isFirst: record.integer("type") === FIRST_RECHARGE,
  };
}

/**
 * Shared by both browser payments. `amount` stays undefined if the reply has none, which
 * `getH5PayUrl` relies on to tell whether it can give an order id.
 */
function readPayPage(record: RecordReader): Omit<PayLink, "orderId"> {
  const url = record.filledText("h5_url", "url", "pay_url", "data");
  return { url: checkedPayAddress(url), amount: record.optionalNumber("amount") };
}

/** Throws if there is no valid address, or if it begins with "http:" and isn't on this machine. */
export function checkedPayAddress(url: string | undefined): string {
  // There is no base address here, so a relative one such as "/pay/1" is refused as well.
  if (!url || !URL.canParse(url)) throw new ApiError("支付链接获取失败");
  // Called only for the error it may throw; its result isn't used. The `i` flag makes "HTTP:"
  // count too.
  if (/^http:/i.test(url)) apiAddress(url);
  return url;
}

/**
 * Reads a field that the purchase can't do without, under any of its names; empty text counts as
 * missing. The server has already answered when this throws, so the order may exist there, and
 * trying again should keep the same `once`.
 */
function required(record: RecordReader, ...names: string[]): string {
  const text = record.filledText(...names);
  if (!text) throw new ApiError("下单失败，请稍后重试");
  return text;
}
