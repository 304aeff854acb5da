import type { FastifyInstance, FastifyReply, FastifyRequest } from "fastify";
import type { Account } from "../people/Accounts";
import type { Backend } from "../Backend";
import { Fields } from "../Fields";
import { checkPasswordRule, hashPassword } from "../people/passwords";
import { readPhone } from "../people/phone";
import { flawed, Refusal, refusalFrom } from "../Refusal";
import { ACCESS_SECONDS } from "../people/Sessions";

/** Time to type the code that confirms a sign-up, a second or third one included. */
const SIGN_UP_MS = 30 * 60_000;

/** The names that the app's pages use for an account's details in the user's metadata. */
const METADATA = {
  name: "name",
  avatar_url: "avatarUrl",
  user_head_url: "avatarUrl",
  user_back_url: "backgroundUrl",
  sign: "bio",
} as const satisfies Record<string, keyof Account>;

/** The hosted login, as its client library speaks to it. */
export function hostedLoginRoutes(app: FastifyInstance, backend: Backend): void {
  const { accounts, identities, sessions, smsCodes, clock } = backend;
  const signUps = new Map<string, Account>();

  app.setErrorHandler(replyWithAuthError);

  app.post("/auth/v1/token", (request) => {
    const { grant_type } = request.query as Record<string, unknown>;
    if (grant_type !== "refresh_token") throw flawed("unknown grant_type");
    return sessionRecord(new Fields(request.body).text("refresh_token", 256));
  });

  app.post("/auth/v1/signup", (request) => {
    const body = new Fields(request.body);
    const phone = readPhone(body);
    const password = body.text("password", 64);
    checkPasswordRule(password);
    accounts.refuseTaken(phone);
    const details = readMetadata(body.inner("data"));
    smsCodes.send(phone, request.ip);
    const account = accounts.draft(phone, { ...details, passwordHash: hashPassword(password) });
    signUps.set(phone, account);
    return userRecord(account);
  });

  app.post("/auth/v1/otp", (request) => {
    const body = new Fields(request.body);
    const phone = readPhone(body);
    const known = accounts.withPhone(phone) ?? pendingSignUp(phone);
    if (!known && !body.flag("create_user", true))
      throw new Refusal(422, "该手机号尚未注册", "otp_disabled");
    smsCodes.send(phone, request.ip);
    return {};
  });

  app.post("/auth/v1/verify", (request) => {
    const body = new Fields(request.body);
    const phone = readPhone(body);
    if (body.text("type", 32) !== "sms") throw flawed("unknown type");
    smsCodes.redeem(phone, body.text("token", 6));
    const account =
      accounts.withPhone(phone) ?? accounts.add(pendingSignUp(phone) ?? accounts.draft(phone));
    signUps.delete(phone);
    return sessionRecord(backend.logIn(account));
  });

  app.get("/auth/v1/user", (request) => userRecord(backend.caller(request)));

  app.put("/auth/v1/user", (request) => {
    const { account, session } = backend.signIn(request);
    const body = new Fields(request.body);
    const password = body.optionalText("password", 64);
    if (password !== undefined) checkPasswordRule(password);
    const changed = accounts.change(account, readMetadata(body.inner("data")));
    if (password === undefined) return userRecord(changed);
    sessions.closeOthers(session);
    return userRecord(accounts.setPassword(changed, password));
  });

  app.post("/auth/v1/logout", (request, reply) => {
    const { session } = backend.signIn(request);
    const { scope } = request.query as Record<string, unknown>;
    if (scope === "local") sessions.close(session);
    else if (scope === "others") sessions.closeOthers(session);
    else backend.signOutEverywhere(session.accountId);
    return reply.code(204).send();
  });

  function pendingSignUp(phone: string): Account | undefined {
    const account = signUps.get(phone);
    return account && account.createdAt + SIGN_UP_MS > clock() ? account : undefined;
  }

  function sessionRecord(token: string) {
    const session = sessions.withToken(token);
    const account = session && accounts.get(session.accountId);
    if (!account) throw new Refusal(400, "登录已失效，请重新登录", "refresh_token_not_found");
    const access = sessions.accessToken(session, account);
    return {
      access_token: access.token,
      token_type: "bearer",
      expires_in: ACCESS_SECONDS,
      expires_at: access.expiresAt,
      // The app's own calls carry this token too, so it stays the same.
      refresh_token: token,
      user: userRecord(account),
    };
  }

  function userRecord(account: Account) {
    const metadata = Object.entries(METADATA).map(([name, field]) => [name, account[field]]);
    const links = [
      { id: account.id, provider: "phone", createdAt: account.createdAt },
      ...identities.of(account.id),
    ];
    return {
      id: account.id,
      aud: "authenticated",
      role: "authenticated",
      phone: account.phone,
      created_at: new Date(account.createdAt).toISOString(),
      app_metadata: { provider: "phone", providers: links.map(({ provider }) => provider) },
      user_metadata: Object.fromEntries(metadata.filter(([, text]) => text !== "")),
      identities: links.map(({ id, provider, createdAt }) => ({
        id,
        identity_id: id,
        user_id: account.id,
        provider,
        identity_data: { sub: id, ...(provider === "phone" && { phone: account.phone }) },
        created_at: new Date(createdAt).toISOString(),
      })),
    };
  }
}

export function replyWithAuthError(error: unknown, _request: FastifyRequest, reply: FastifyReply) {
  const { status, message, code } = refusalFrom(error);
  return reply.code(status).send({ code: status, error_code: code, msg: message });
}

function readMetadata(data: Fields): Partial<Account> {
  const given = Object.entries(METADATA).flatMap(([name, field]) => {
    const text = data.optionalText(name, 500);
    return text === undefined ? [] : [[field, text]];
  });
  return Object.fromEntries(given);
}
