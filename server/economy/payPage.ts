import type { Order } from "./Orders";

const STYLE = `
  * { box-sizing: border-box }
  body { margin: 0; min-height: 100dvh; display: grid; place-items: center; padding: 24px;
    background: #f5f5f7; color: #1d1d1f; font: 16px/1.5 system-ui, sans-serif }
  main { width: 100%; max-width: 360px; padding: 32px 24px; border-radius: 20px; background: #fff;
    box-shadow: 0 8px 32px #0000000f; text-align: center }
  h1 { margin: 0; font-size: 17px; font-weight: 500 }
  .amount { margin: 12px 0 24px; font-size: 40px; font-weight: 600; line-height: 1.2 }
  button { width: 100%; height: 48px; border: 0; border-radius: 24px; font: inherit; font-weight: 600;
    background: #c52f20; color: #fff }
  button + button { margin-top: 8px; background: none; color: #6e6e73; font-weight: 400 }
  small { display: block; margin-top: 16px; color: #6e6e73 }
`;

const HEADINGS = { pending: "订单待支付", paid: "支付成功", cancelled: "订单已取消" };

/** The page on which an order is paid, in place of a payment provider's. */
export function payPage({ id, title, yuan, state }: Order): string {
  const buttons = `
    <form method="post">
      <button formaction="/api/pay/${id}/confirm">确认支付</button>
      <button formaction="/api/pay/${id}/cancel">取消支付</button>
    </form>
    <small>模拟支付，不会真正扣款</small>`;
  return `<!doctype html>
<html lang="zh-CN">
  <meta charset="utf-8">
  <meta name="viewport" content="width=device-width, initial-scale=1">
  <title>${HEADINGS[state]}</title>
  <style>${STYLE}</style>
  <main>
    <h1>${HEADINGS[state]}</h1>
    <div>${title}</div>
    <div class="amount">¥${yuan.toFixed(2)}</div>
    ${state === "pending" ? buttons : "<small>请返回澜朵查看结果</small>"}
  </main>
</html>`;
}
