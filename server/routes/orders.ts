/*
 * Sells point packages and memberships: it lists offers, places orders, reports their state and
 * serves the page where they are paid. Placing an order gives the app an address or payment
 * parameters. The pay page then posts to confirm or cancel, and is shown again by a redirect with
 * the order's new state. Meanwhile the app can ask for the status, where only the order's owner
 * gets an answer.
 */
import { createHash, randomBytes } from "node:crypto";
import type { FastifyInstance, FastifyReply, FastifyRequest } from "fastify";
import type { Backend } from "../Backend";
import { ok } from "../envelope";
import { Fields } from "../Fields";
import { FIRST_PACKAGE, membershipOffer, PACKAGES, packageOffer } from "../economy/moneyPrices";
import type { Membership } from "../economy/Memberships";
import type { Order, PayMethod } from "../economy/Orders";
import { amountOf, CLOSING_SCRIPT, payAddress, payPage } from "../economy/payPage";
import { Refusal } from "../Refusal";

type OrderRequest = FastifyRequest<{ Params: { orderId: string } }>;

/**
 * A confirmed order is still reported as 0, like a pending one; clients see 1 only once it is
 * paid.
 */
const STATUS = { pending: 0, confirmed: 0, paid: 1, cancelled: 2 };
const PAY_METHODS: readonly PayMethod[] = ["alipay", "wechat", "paypal"];

/**
 * Handed to `orders.pay` by the late confirm route alone; the normal one passes no delay.
 */
const LATE_MS = 12_000;

/**
 * The page may run just the one script whose hash is named here, and may send forms only to this
 * server. `no-store` makes browsers fetch it anew, so an old state isn't shown after paying or
 * cancelling.
 */
const PAGE_HEADERS = {
  "content-type": "text/html; charset=utf-8",
  "cache-control": "no-store",
  "content-security-policy":
    `default-src 'none'; style-src 'unsafe-inline'; script-src '${hashOf(CLOSING_SCRIPT)}'; ` +
    "form-action 'self'; frame-ancestors 'none'",
};

export function orderRoutes(app: FastifyInstance, backend: Backend): void {
  const { memberships, orders } = backend;

  app.get("/api/v1/points/package/info", (request) => {
    const hasHadFirst = orders.hasHadFirstPackage(backend.caller(request).id);
    // The first package disappears from the offers once the person has had it. The others stay.
    const offered = PACKAGES.filter(({ id }) => id !== FIRST_PACKAGE || !hasHadFirst);
    return ok(
      offered.map(({ id, yuan, points }) => ({
        id,
        amount: yuan,
        expect_points: points,
        final_points: points,
        type: id === FIRST_PACKAGE ? 2 : 1,
      })),
    );
  });

  app.post("/api/v1/order/nimbo/h5/url", (request) =>
    ok(linkTo(placePackage(request, "alipay"), request)),
  );

  app.post("/api/v1/order/app/wxpay", (request) =>
    ok(weChatParameters(placePackage(request, "wechat"))),
  );

  // Unlike the other GET routes here, this one places an order, so it isn't a mere read.
  app.get("/api/v1/order/h5/url", { config: { isDeed: true } }, (request) => {
    const { id } = backend.caller(request);
    const query = new Fields(request.query);
    const offer = membershipOffer(query.text("tier", 20), query.text("period", 20));
    const asked = query.optionalText("method", 20);
    // A missing or unknown method falls back to alipay and isn't refused.
    const method = PAY_METHODS.find((each) => each === asked) ?? "alipay";
    return ok(linkTo(orders.place(id, offer, method), request));
  });

  app.post("/api/v1/order/status", (request) => {
    const { id } = backend.caller(request);
    const order = orders.withId(new Fields(request.body).text("order_id", 64));
    // Someone else's order is answered as not found, so the caller doesn't learn whose it is.
    if (order.accountId !== id) throw new Refusal(404, "订单不存在");
    return ok({ order_id: order.id, order_status: STATUS[order.state], amount: order.yuan });
  });

  app.get("/api/v1/user/membership", (request) => {
    const { id } = backend.caller(request);
    // The default applies only if there is no current membership; then the latest former one, if
    // any, is shown and `next` is undefined, which JSON leaves out.
    const [current = memberships.formerOf(id), next] = memberships.of(id);
    return ok({ ...membershipRecord(current), next: next && membershipRecord(next) });
  });

  app.get("/api/pay/:orderId", (request: OrderRequest, reply) =>
    reply
      .headers(PAGE_HEADERS)
      .send(payPage(orders.togetherWith(orders.withId(request.params.orderId)))),
  );

  app.post("/api/pay/:orderId/confirm", (request: OrderRequest, reply) => pay(request, reply));

  app.post("/api/pay/:orderId/confirm-late", (request: OrderRequest, reply) =>
    pay(request, reply, LATE_MS),
  );

  app.post("/api/pay/:orderId/cancel", (request: OrderRequest, reply) => {
    orders.cancel(request.params.orderId);
    return backToPage(request, reply);
  });

  // The pay page's form has no fields, yet browsers send the type of its body.
  app.addContentTypeParser(
    "application/x-www-form-urlencoded",
    { parseAs: "string" },
    (_request, _body, done) => done(null),
  );

  /** Pays nothing if the page showed an outdated sum. The page then shows the new one. */
  function pay(request: OrderRequest, reply: FastifyReply, tellAfterMs?: number) {
    const { orderId } = request.params;
    const shown = new Fields(request.query).optionalText("yuan", 20);
    // Summed over the orders that are paid together, as on the page, so both sums are comparable.
    // They are compared as text, so the page must write its sum with `amountOf` too: "30" and
    // "30.00" would differ.
    const amount = amountOf(orders.togetherWith(orders.withId(orderId)));
    if (!shown || shown === amount) orders.pay(orderId, tellAfterMs);
    return backToPage(request, reply);
  }

  // Whatever the client sends, the price comes from the offer found by id, not from the request.
  function placePackage(request: FastifyRequest, method: PayMethod): Order {
    const { id } = backend.caller(request);
    const packageId = new Fields(request.body).integer("rule_id", { min: 0, max: 1000 });
    return orders.place(id, packageOffer(packageId), method);
  }
}

/**
 * Without a membership the tier is "free" and there is no `expires_at`, so clients can't count on
 * that field.
 */
function membershipRecord(membership: Membership | undefined) {
  if (!membership) return { tier: "free" };
  const { tier, expiresAt } = membership;
  return { tier, expires_at: new Date(expiresAt).toISOString() };
}

function linkTo({ id, yuan }: Order, request: FastifyRequest) {
  return { order_id: id, h5_url: payAddress(id, request), amount: yuan };
}

/**
 * Status 303 makes the browser follow with a GET, so reloading the page afterwards doesn't post
 * the form again.
 */
function backToPage({ params }: OrderRequest, reply: FastifyReply) {
  return reply.redirect(`/api/pay/${params.orderId}`, 303);
}

/**
 * The timestamp is in whole seconds and sent as text: 1735689600999 ms becomes "1735689600".
 */
function weChatParameters({ id, createdAt }: Order) {
  return {
    order_id: id,
    app_id: `wx${randomBytes(8).toString("hex")}`,
    partner_id: "1900000000",
    prepay_id: id,
    package_value: "Sign=WXPay",
    nonce_str: randomBytes(16).toString("hex"),
    timestamp: String(Math.floor(createdAt / 1000)),
    sign: randomBytes(16).toString("hex").toUpperCase(),
  };
}

/**
 * Gives the form that a content security policy expects, without the quotes, which the header
 * adds. As it is computed from the script, editing the script can't leave an outdated hash that
 * makes browsers block it.
 */
function hashOf(script: string): string {
  return `sha256-${createHash("sha256").update(script).digest("base64")}`;
}
