/*
 * Answers sign-up, session refresh, logout and user calls under /auth/v1 in the JSON shape a
 * hosted login client reads, on top of the app's own accounts and sessions. Signing up spans
 * several calls: signup drafts an account and sends a code, otp asks for another code, and verify
 * redeems a code and only then adds the account. A cookie ties these calls to one browser.
 * Refreshing and verifying both end in sessionRecord, which embeds the user made by userRecord.
 */
import { createHmac, randomBytes } from "node:crypto";
import type { FastifyInstance, FastifyReply, FastifyRequest } from "fastify";
import type { Account } from "../people/Accounts";
import type { Backend } from "../Backend";
import { Fields } from "../Fields";
import { checkImageUrls } from "../media/checkImageUrls";
import { cookieOf, setCookie } from "../people/cookies";
import { checkPasswordRule, hashPassword } from "../people/passwords";
import { checkName, NAME_LIMIT_UNITS } from "../people/profileRules";
import { readPhone } from "../people/phone";
import { flawed, Refusal, refusalFrom } from "../Refusal";
import { ACCESS_SECONDS } from "../people/Sessions";
import type { SignUp } from "../people/SmsCodes";

/** The cookie that shows which sign-up came from this browser. */
const MARK = "signing_up";

/**
 * Maps the client's metadata names to account fields when a user is sent out. Two names share
 * `avatarUrl`, so one avatar appears under both. Input doesn't pass through this table:
 * readMetadata takes only `name` and `avatar_url`.
 */
const METADATA = {
  name: "name",
  avatar_url: "avatarUrl",
  user_head_url: "avatarUrl",
  user_back_url: "backgroundUrl",
  sign: "bio",
} as const satisfies Record<string, keyof Account>;

/** Calls of a hosted login service, as its client library makes them. */
export function hostedLoginRoutes(app: FastifyInstance, backend: Backend): void {
  const { accounts, guesses, identities, sessions, smsCodes } = backend;
  // Lives in memory only, so after a restart the same phone and password give a different mark.
  const markKey = randomBytes(32);

  app.setErrorHandler(replyWithAuthError);

  app.post("/auth/v1/token", (request) => {
    const { grant_type } = request.query as Record<string, unknown>;
    if (grant_type !== "refresh_token") throw flawed("unknown grant_type");
    return sessionRecord(new Fields(request.body).text("refresh_token", 256));
  });

  app.post("/auth/v1/signup", async (request, reply) => {
    const body = new Fields(request.body);
    const phone = readPhone(body);
    const password = body.text("password", 64);
    checkPasswordRule(password);
    const details = readMetadata(body.inner("data"));
    // A refusal here tells that a phone already has an account, so the lookup runs through
    // `guesses` under the caller's IP address.
    await guesses.from(request.ip, () => accounts.refuseTaken(phone));
    // The same phone and password give the same mark while the key lives, and another password
    // gives another mark. The cookie thus carries neither of them in plain form.
    const mark = createHmac("sha256", markKey).update(`${phone} ${password}`).digest("hex");
    // `passwordHash` is still unset when `send` gets this object. It is filled in on the same
    // object afterwards, so replacing the object instead would lose the link.
    const signUp: SignUp = { mark, newcomer: accounts.draft(phone, details) };
    smsCodes.send(phone, request.ip, signUp);
    // Hashes only after `send` has checked its limits, or somebody could keep the server busy with hashing.
    signUp.passwordHash = hashPassword(password);
    // Waiting here makes a failed hash fail this call before the cookie is set. The answer then
    // holds a user but no tokens, as the newcomer is only a draft until verify.
    await signUp.passwordHash;
    setCookie(reply, MARK, mark);
    return userRecord(signUp.newcomer);
  });

  app.post("/auth/v1/otp", (request) => {
    const phone = readPhone(new Fields(request.body));
    smsCodes.sendForSignUp(phone, request.ip, cookieOf(request, MARK));
    return {};
  });

  app.post("/auth/v1/verify", async (request) => {
    const body = new Fields(request.body);
    if (body.text("type", 32) !== "sms") throw flawed("unknown type");
    const mark = cookieOf(request, MARK);
    const { newcomer, passwordHash } = smsCodes.redeemSignUp(
      readPhone(body),
      body.text("token", 6),
      request.ip,
      mark,
    );
    // The hash was stored as a promise, so the code may come in before it has settled. The account
    // is added only once the hash is there, and the login needs the added account.
    const account = accounts.add({ ...newcomer, passwordHash: await passwordHash });
    return sessionRecord(backend.logIn(account));
  });

  app.get("/auth/v1/user", (request) => userRecord(backend.caller(request)));

  app.post("/auth/v1/logout", (request, reply) => {
    const { session } = backend.signIn(request);
    const { scope } = request.query as Record<string, unknown>;
    // A missing or unknown scope falls through to the widest case and signs the account out
    // everywhere.
    if (scope === "local") sessions.close(session);
    else if (scope === "others") sessions.closeOthers(session);
    else backend.signOutEverywhere(session.accountId);
    return reply.code(204).send();
  });

  // Serves both a refresh and a fresh login, as both hold a token. An unknown token and a session
  // whose account is gone get the same 400, so the client has one case to handle.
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
      // The refresh token stays the same, as other calls of the app may carry this token, too.
      refresh_token: token,
      user: userRecord(account),
    };
  }

  // The phone comes first as a made-up link with the account's own id, followed by the linked
  // providers. Empty fields are left out of `user_metadata`: with an avatar and an empty bio,
  // `avatar_url` and `user_head_url` appear, but `sign` doesn't.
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

/**
 * Also serves the identity routes, so both speak the same error format. The status stands in the
 * body as well as in the HTTP answer, and a refusal without a code leaves `error_code` out of the
 * JSON.
 */
export function replyWithAuthError(error: unknown, request: FastifyRequest, reply: FastifyReply) {
  const { status, message, code } = refusalFrom(error, request);
  return reply.code(status).send({ code: status, error_code: code, msg: message });
}

/**
 * Returns only the fields that were given. A name of mere spaces trims to nothing and is treated
 * like a missing one, so it is left out instead of refused.
 */
function readMetadata(data: Fields): Partial<Account> {
  const name = data.optionalText("name", NAME_LIMIT_UNITS)?.trim();
  const avatarUrl = data.optionalText("avatar_url", 500);
  if (name) checkName(name);
  if (avatarUrl) checkImageUrls([avatarUrl]);
  return { ...(name && { name }), ...(avatarUrl && { avatarUrl }) };
}
