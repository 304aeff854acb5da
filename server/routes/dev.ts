/*
 * Lets a developer on the same machine bring the server into states that are hard to reach by
 * using the app: failing requests, chosen outcomes of generation, expired logins, a new release,
 * notices and long chats. A hook checks where each request comes from before a handler runs. The
 * handlers then change the same backend objects that the ordinary routes use, so the effects show
 * in the running app at once.
 */
import { randomUUID } from "node:crypto";
import type { FastifyInstance, FastifyRequest } from "fastify";
import type { Backend } from "../Backend";
import { ok } from "../envelope";
import { Fields } from "../Fields";
import { OUTCOMES } from "../generation/Tasks";
import { NOTICE_KINDS } from "../messages/Notice";
import { readPhone } from "../people/phone";
import { Refusal } from "../Refusal";

const MINUTE_MS = 60_000;
/**
 * The last form is how Node reports an IPv4 peer on a socket that also takes IPv6.
 */
const LOOPBACK_PEERS = new Set(["127.0.0.1", "::1", "::ffff:127.0.0.1"]);
/**
 * Node gives header names in lower case, so the pattern needs no other spelling.
 */
const PASSED_ON = /^(forwarded|x-forwarded-.+|x-real-ip|via)$/;
/**
 * `URL` keeps the brackets around an IPv6 host, unlike the peer's address above.
 */
const LOOPBACK_HOSTS = new Set(["127.0.0.1", "[::1]", "localhost"]);

export function devRoutes(app: FastifyInstance, backend: Backend): void {
  const {
    accounts,
    clock,
    directMessages,
    faults,
    notices,
    sessions,
    smsCodes,
    store,
    switchboard,
    tasks,
  } = backend;

  // Fastify applies a hook to the routes in the scope of this `app`, so other routes registered in
  // the same scope would be limited to this machine too.
  app.addHook("onRequest", async (request) => {
    if (!isFromThisMachine(request)) throw new Refusal(403, "仅限本机访问");
  });

  app.get("/dev/sms", (request) => {
    const code = smsCodes.lastSent(readPhone(new Fields(request.query)));
    if (!code) throw new Refusal(404, "没有有效的验证码");
    return { code };
  });

  app.post("/dev/faults", (request) => {
    const body = new Fields(request.body);
    // With only a path, the fault is for one request, without a delay or a lost answer.
    faults.add({
      path: body.text("path", 500),
      status: body.optionalInteger("status", { min: 400, max: 599 }),
      delayMs: body.optionalInteger("delay_ms", { min: 0, max: 60_000 }) ?? 0,
      losesAnswer: body.flag("lose_answer", false),
      times: body.optionalInteger("times", { min: 1, max: 1000 }) ?? 1,
    });
    return ok();
  });

  /** Sets the outcome of the next picture and video tasks, whoever begins them. */
  app.post("/dev/generation", (request) => {
    const body = new Fields(request.body);
    const outcome = body.oneOf("outcome", OUTCOMES);
    const delayMs = body.optionalInteger("delay_ms", { min: 0, max: 600_000 }) ?? 0;
    const times = body.optionalInteger("times", { min: 1, max: 1000 }) ?? 1;
    // Queues one entry for each coming task: `times` of 3 gives three with the same outcome and
    // delay.
    tasks.try(...Array.from({ length: times }, () => ({ outcome, delayMs })));
    return ok();
  });

  app.post("/dev/allowance", (request) => {
    tasks.endAllowance(accountIn(request).id);
    return ok();
  });

  app.post("/dev/release", (request) => {
    const body = new Fields(request.body);
    // Replaces the whole release, so optional fields that weren't sent become empty instead of
    // keeping former values. The fields are read before the assignment, and a refused one leaves
    // the old release in place.
    backend.release = {
      has_update: true,
      version_name: body.text("version_name", 20),
      version_code: body.integer("version_code", { min: 1, max: 1e9 }),
      content: body.optionalText("content", 2000) ?? "",
      downloadUrl: body.optionalText("download_url", 500) ?? "",
      force_update: body.flag("force_update", false),
    };
    const { version_name, content } = backend.release;
    const push = { title: `发现新版本 ${version_name}`, body: content, route: "/home" };
    backend.pushes.sendToAll("upgrade", push);
    return ok();
  });

  app.post("/dev/expire", (request) => {
    sessions.expireAll(accountIn(request).id);
    return ok();
  });

  /** Adds a notice. With a `route`, also sends a notification that opens this page of the app. */
  app.post("/dev/push", (request) => {
    const body = new Fields(request.body);
    const account = accounts.get(body.text("user_id", 64));
    if (!account) throw new Refusal(404, "该用户不存在");
    const code = body.optionalInteger("message_type", { min: 0, max: NOTICE_KINDS.length - 1 });
    // The code is a position in `NOTICE_KINDS`, and the maximum above keeps it within the list.
    // Since 0 is a valid code, only `undefined` may stand for a missing one.
    const kind = code === undefined ? "system" : NOTICE_KINDS[code]!;
    const content = body.text("content", 500);
    const title = body.optionalText("title", 50) ?? "通知";
    notices.add({ accountId: account.id, kind, title, content });
    const route = body.optionalText("route", 2000);
    const notification = { title, body: body.optionalText("body", 500) ?? content, route };
    if (route) switchboard.tell(account.id, { type: "notification", ...notification });
    return ok();
  });

  app.post("/dev/chat", (request) => {
    const body = new Fields(request.body);
    const people = [body.text("user_id", 64), body.text("peer_id", 64)] as const;
    if (!people.every((id) => accounts.get(id))) throw new Refusal(404, "该用户不存在");
    const count = body.optionalInteger("count", { min: 1, max: 100_000 }) ?? 10_000;
    // Read once, so that the messages are exactly a minute apart.
    const now = clock();
    store.transaction(() => {
      // Adds the oldest first. With a count of 3, the first person writes three minutes ago, the
      // second two minutes ago and the first again one minute ago.
      for (let ago = count; ago > 0; ago--) {
        const [senderId, receiverId] = ago % 2 ? people : people.toReversed();
        // Numbers the messages back from the newest, which is 1, and repeats the phrase up to six
        // times so that their lengths differ.
        const content = `倒数第 ${ago} 条${"，再多说几句".repeat(ago % 7)}`;
        const draft = { clientMessageId: randomUUID(), receiverId, content };
        directMessages.add(senderId, { ...draft, type: "text" }, now - ago * MINUTE_MS);
      }
    });
    return ok();
  });

  // Finds the account by the phone number in the body, for calls that are made without a login.
  function accountIn({ body }: FastifyRequest) {
    const account = accounts.withPhone(readPhone(new Fields(body)));
    if (!account) throw new Refusal(404, "该手机号尚未注册");
    return account;
  }
}

/**
 * The IP address isn't enough: other sites' pages in this machine's browser have the same one, and so may
 * proxies.
 */
function isFromThisMachine({ ip, headers }: FastifyRequest): boolean {
  // Such headers show that something has passed the request on, in which case the peer's address
  // is that of the proxy and not of the sender.
  if (Object.keys(headers).some((name) => PASSED_ON.test(name))) return false;
  // The host is checked as well, since a foreign name can resolve to this machine. A missing one
  // becomes the name "undefined" and is refused.
  if (!LOOPBACK_PEERS.has(ip) || !isLoopback(`http://${headers.host}`)) return false;
  // Tools outside a browser usually send no origin. A page that sends "null" is refused, because
  // that isn't a URL.
  return headers.origin === undefined || isLoopback(headers.origin);
}

function isLoopback(url: string): boolean {
  // Compares the name without the port, so a page from any local port passes. `canParse` goes
  // first because the constructor throws on an invalid URL.
  return URL.canParse(url) && LOOPBACK_HOSTS.has(new URL(url).hostname);
}
