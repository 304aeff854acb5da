/*
 * Builds the HTML of a checkout page for one or more orders that are paid together. The first
 * order decides the provider, the state and the address that the buttons post to, while the amount
 * and the titles come from all of them. A pending order gets buttons to confirm or cancel, and any
 * other state gets an outcome with a button that closes the window. The parts are plain strings
 * put into one template, so text has to be escaped before it goes in.
 */
import type { FastifyRequest } from "fastify";
import { escaped } from "../escaped";
import type { Order, PayMethod } from "./Orders";

/**
 * Without a fixed time zone, the order time would be shown in that of the server.
 */
const CHINA = { timeZone: "Asia/Shanghai", hour12: false } as const;

const PROVIDERS: Record<PayMethod, { name: string; colour: string }> = {
  alipay: { name: "支付宝", colour: "#1677ff" },
  wechat: { name: "微信支付", colour: "#07a355" },
  paypal: { name: "PayPal", colour: "#0a3b8f" },
  unionpay: { name: "银联支付", colour: "#c8102e" },
  apple_pay: { name: "Apple Pay", colour: "#1c1c1f" },
};

/**
 * Needs two variables from outside: payPage sets --provider on the root, and markOf sets --mark on
 * its drawing. The dash of 60 is longer than either line of a mark (the tick is about 33 long), so
 * an offset of 60 hides it all until the animation draws it.
 */
const STYLE = `
  * { box-sizing: border-box }
  body { margin: 0; min-height: 100dvh; background: #f3f4f6; color: #1c1c1f;
    font: 16px/1.5 "PingFang SC", "Noto Sans CJK SC", system-ui, sans-serif }
  main { display: flex; flex-direction: column; width: 100%; max-width: 440px; min-height: 100dvh;
    margin: auto; padding: 0 20px max(20px, env(safe-area-inset-bottom)) }
  header { display: flex; align-items: center; justify-content: center; gap: 6px; height: 52px;
    color: var(--provider); font-weight: 600 }
  section { padding: 32px 20px 8px; border-radius: 16px; background: #fff; text-align: center }
  h1 { margin: 0; font-size: 16px; font-weight: 500 }
  .amount { margin: 4px 0 28px; font-size: 44px; font-weight: 600; line-height: 1.25;
    font-variant-numeric: tabular-nums }
  .amount small { margin-right: 2px; font-size: 26px }
  dl { margin: 0; border-top: 1px solid #eeeef1; padding: 8px 0; font-size: 14px }
  dl div { display: flex; justify-content: space-between; gap: 24px; padding: 7px 0 }
  dt { flex: none; color: #6b6b72 }
  dd { margin: 0; text-align: right; overflow-wrap: anywhere }
  form, .done { display: grid; gap: 4px; margin-top: auto; padding-top: 32px }
  button { min-height: 48px; border: 0; border-radius: 12px; background: none; color: #55555c;
    font: inherit; cursor: pointer }
  button:active { opacity: .7 }
  button.main { min-height: 52px; margin-bottom: 4px; background: var(--provider); color: #fff;
    font-size: 18px; font-weight: 600 }
  .others { display: flex; justify-content: center; gap: 12px }
  .others button { padding: 0 16px }
  footer { color: #6b6b72; font-size: 12px; text-align: center }
  footer button { min-height: 40px; padding: 0 6px; text-decoration: underline }
  .mark { width: 64px; height: 64px; margin-bottom: 12px }
  .mark circle { fill: var(--mark); transform-origin: center; animation: grow .3s cubic-bezier(.2, 0, 0, 1.4) }
  .mark path { fill: none; stroke: #fff; stroke-width: 5; stroke-linecap: round; stroke-linejoin: round;
    stroke-dasharray: 60; animation: draw .35s .2s ease-out backwards }
  @keyframes grow { from { scale: 0 } }
  @keyframes draw { from { stroke-dashoffset: 60 } }
`;

/**
 * Needs an element with data-close on the page, and serves the first one only. Both forms of the
 * page have exactly one: BACK, or the button for paying later.
 */
export const CLOSING_SCRIPT = `document.querySelector("[data-close]").onclick = () => window.close()`;

const SHIELD = `<svg width="18" height="18" viewBox="0 0 24 24" fill="currentColor" aria-hidden="true"><path
  d="M12 2 4 5v6.500c0 4.800 3.300 8.700 8 10.500 4.700-1.800 8-5.700 8-10.500V5Zm-1.200 13.600-3.600-3.500 1.500-1.500
  2.100 2 4.600-4.600 1.500 1.500Z"/></svg>`;

const OUTCOMES = {
  paid: { heading: "支付成功", colour: "#07a355", mark: "M21 33l8 8 15-16" },
  cancelled: { heading: "订单已取消", colour: "#9a9aa2", mark: "M24 24l16 16M40 24L24 40" },
};

/**
 * Takes protocol and host from the request, so the link leads back to the address under which the
 * client reached the server.
 */
export const payAddress = (orderId: string, { protocol, host }: FastifyRequest) =>
  `${protocol}://${host}/api/pay/${orderId}`;

/** Stands in for a payment provider's page. */
export function payPage(orders: readonly Order[]): string {
  // The list must not be empty, or this line throws.
  const { method, state } = orders[0]!;
  const yuan = amountOf(orders);
  const { name, colour } = PROVIDERS[method];
  // Whatever is neither pending nor cancelled counts as paid, so a state that follows payment
  // shows success too.
  const outcome = state === "pending" ? undefined : state === "cancelled" ? state : "paid";
  const heading = outcome ? OUTCOMES[outcome].heading : "澜朵";
  return `<!doctype html>
<html lang="zh-CN">
  <meta charset="utf-8">
  <meta name="viewport" content="width=device-width, initial-scale=1, viewport-fit=cover">
  <meta name="theme-color" content="#f3f4f6">
  <title>${outcome ? heading : `${name}收银台`}</title>
  <style>:root { --provider: ${colour} } ${STYLE}</style>
  <main>
    <header>${SHIELD} ${name}</header>
    <section>
      ${outcome ? markOf(outcome) : ""}
      <h1>${heading}</h1>
      <div class="amount"><small>¥</small>${yuan}</div>
      ${detailsOf(orders)}
    </section>
    ${outcome ? BACK : buttonsFor(orders[0]!, yuan)}
  </main>
  <script>${CLOSING_SCRIPT}</script>
</html>`;
}

const BACK = `<div class="done"><button class="main" data-close>返回澜朵</button></div>`;

function markOf(outcome: keyof typeof OUTCOMES): string {
  const { colour, mark } = OUTCOMES[outcome];
  return `<svg class="mark" style="--mark: ${colour}" viewBox="0 0 64 64" aria-hidden="true">
        <circle cx="32" cy="32" r="32"/><path d="${mark}"/></svg>`;
}

/**
 * Adding fractions can leave tiny remainders, which the rounding to two digits removes: 9.9 and
 * 19.9 give "29.80". No orders give "0.00".
 */
export const amountOf = (orders: readonly Order[]) =>
  orders.reduce((sum, { yuan }) => sum + yuan, 0).toFixed(2);

function detailsOf(orders: readonly Order[]): string {
  const { id, createdAt } = orders[0]!;
  // The rows appear in the order of these keys. The number shown is the first order's id without
  // dashes, cut to 20 characters, so it can't be used to look up the order as it stands.
  const details = {
    商品: escaped(orders.map(({ title }) => title).join("、")),
    收款方: "澜朵",
    下单时间: new Date(createdAt).toLocaleString("zh-CN", CHINA),
    订单编号: id.replaceAll("-", "").slice(0, 20),
  };
  const rows = Object.entries(details).map(
    ([name, text]) => `<div><dt>${name}</dt><dd>${text}</dd></div>`,
  );
  return `<dl>${rows.join("")}</dl>`;
}

function buttonsFor({ id }: Order, yuan: string): string {
  // Gives only the opening tag; the template adds the label and the closing tag. Each formaction
  // overrides the form's address, so a single form can post to three places.
  const button = (deed: string, look = "") => `<button${look} formaction="/api/pay/${id}/${deed}">`;
  // The amount that the person sees travels along in the address of both confirming buttons. The
  // button for paying later needs type="button", or it would submit the form.
  return `<form method="post">
      ${button(`confirm?yuan=${yuan}`, ' class="main"')}确认支付 ¥${yuan}</button>
      <div class="others">
        <button type="button" data-close>稍后支付</button>
        ${button("cancel")}取消支付</button>
      </div>
      <footer>模拟收银台，不会真正扣款 · ${button(`confirm-late?yuan=${yuan}`)}试试延迟到账</button></footer>
    </form>`;
}
