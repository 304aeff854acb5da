/*
 * Lets a logged-in person link an account at a provider, or remove such a link. Authorizing
 * records a pending link and returns the address of a consent page, which this server renders
 * itself. The page's buttons post yes or no to the callback, which settles the link and redirects
 * to the page that was asked for. The state from `identities.send` joins these steps, travelling
 * in the address and in a cookie.
 */
import type { FastifyInstance, FastifyRequest } from "fastify";
import type { Backend } from "../Backend";
import { Fields } from "../Fields";
import { cookieOf, setCookie } from "../people/cookies";
import { type Provider, PROVIDERS } from "../people/Identities";
import { flawed, Refusal } from "../Refusal";
import { replyWithAuthError } from "./hostedLogin";

const ERRAND = "linking";
const NAMES = Object.keys(PROVIDERS) as Provider[];

export function identityRoutes(app: FastifyInstance, backend: Backend): void {
  const { identities } = backend;
  app.setErrorHandler(replyWithAuthError);

  app.get("/auth/v1/user/identities/authorize", (request, reply) => {
    const query = new Fields(request.query);
    const provider = query.oneOf("provider", NAMES);
    // Checked before `identities.send`, so a refused address leaves no pending link behind.
    const returnTo = ownAddress(query.text("redirect_to", 2000), request);
    const state = identities.send({ accountId: backend.caller(request).id, provider, returnTo });
    // With this cookie, only the browser that began to link the account can finish it.
    setCookie(reply, ERRAND, state);
    return { url: `${originOf(request)}/auth/v1/provider/${provider}?state=${state}` };
  });

  app.delete<{ Params: { id: string } }>("/auth/v1/user/identities/:id", (request) => {
    identities.remove(backend.caller(request).id, request.params.id);
    return {};
  });

  /** Stands in for the provider's own page. */
  app.get<{ Params: { provider: string } }>("/auth/v1/provider/:provider", (request, reply) => {
    const provider = new Fields(request.params).oneOf("provider", NAMES);
    const state = new Fields(request.query).text("state", 64);
    // The page puts the state into its HTML unescaped. Letters, digits, underscores and hyphens
    // can't end the attribute or start a tag.
    if (!/^[\w-]+$/.test(state)) throw flawed("no state");
    return reply.type("text/html; charset=utf-8").send(providerPage(PROVIDERS[provider], state));
  });

  app.post("/auth/v1/callback", (request, reply) => {
    const query = new Fields(request.query);
    const state = query.text("state", 64);
    if (cookieOf(request, ERRAND) !== state)
      throw new Refusal(400, "授权须在发起绑定的浏览器中完成", "bad_oauth_state");
    const isGranted = query.oneOf("answer", ["yes", "no"]) === "yes";
    // A "no" takes this way too, so the person gets back to the app either way. Status 303 makes
    // the browser turn the form's POST into a GET.
    return reply.redirect(identities.receive(state, isGranted).returnTo, 303);
  });
}

const originOf = ({ protocol, host }: FastifyRequest) => `${protocol}://${host}`;

function ownAddress(text: string, request: FastifyRequest): string {
  if (URL.canParse(text) && new URL(text).origin === originOf(request)) return text;
  throw flawed("redirect_to leads elsewhere");
}

/**
 * Inserts both values as they are, so a caller must pass text without HTML: a name out of
 * PROVIDERS and a state that has been checked.
 */
const providerPage = (name: string, state: string) => `<!doctype html>
<html lang="zh-CN">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<meta name="color-scheme" content="light dark">
<title>${name}</title>
<style>
  body { display: grid; place-content: center; gap: 12px; min-height: 90vh; margin: 24px; font: 16px/1.5 system-ui; text-align: center; }
  button { width: 200px; padding: 12px; border: 1px solid; border-radius: 12px; background: none; font: inherit; }
</style>
<h1>${name}</h1>
<p>允许澜朵读取你的 ${name} 账号信息？<br>（本地演示页，不会连接 ${name}）</p>
${answer(state, "yes", "授权")}
${answer(state, "no", "取消")}
</html>`;

/**
 * The form has no fields, as the choice travels in the address. Fastify reads text/plain by
 * itself, whereas a form's default encoding would need an extra parser.
 */
const answer = (state: string, value: "yes" | "no", label: string) =>
  `<form method="post" enctype="text/plain" action="/auth/v1/callback?state=${state}&amp;answer=${value}">
  <button>${label}</button>
</form>`;
