/*
 * Checks the login under `/auth/v1` with Supabase's own client, so that its replies have the form
 * this library expects. The library needs a real address, hence a server that listens, while the
 * app's own calls go through `client`. Tests cover sessions shared with the app's login, signing
 * out, signing up by a code, and linking other accounts. Each test has a server of its own, and
 * each `device()` a cookie and session of its own.
 */
import { AuthClient } from "@supabase/auth-js";
import { afterEach, beforeEach, expect, it } from "vitest";
import { createServer } from "../createServer";
import { SAMPLE_PASSWORD, SAMPLE_PEOPLE } from "../sample/people";
import { testClient } from "../testClient";

const [SAMPLE] = SAMPLE_PEOPLE;
/**
 * Signed up by the tests below, so no sample person may have it.
 */
const NEW = "13900001234";

let app: ReturnType<typeof createServer>;
let client: ReturnType<typeof testClient>;
let url: string;

beforeEach(async () => {
  app = createServer({ hasDevCalls: true, samples: "people" });
  client = testClient(app);
  // Port 0 lets the system pick a free one; `listen` returns the address with the port it got.
  url = `${await app.listen({ port: 0 })}/auth/v1`;
});
afterEach(() => app.close());

/** A client that keeps its cookie, as a browser does. */
function device() {
  // Node's `fetch` keeps no cookies, so they are carried over by hand, separately for each device.
  let cookie = "";
  return new AuthClient({
    url,
    autoRefreshToken: false,
    persistSession: false,
    async fetch(address, init) {
      // The headers must be a plain object, as a `Headers` instance would spread to nothing.
      const response = await fetch(address, { ...init, headers: { ...init?.headers, cookie } });
      // Keeps the pair before the first semicolon: "linking=abc; Path=/" becomes "linking=abc". A
      // reply that sets no cookie leaves the former one in place.
      cookie = response.headers.get("set-cookie")?.split(";")[0] ?? cookie;
      return response;
    },
  });
}

/**
 * The app's token is handed in as a refresh token, which turns a login of the app into a session
 * of the library.
 */
async function signedIn() {
  const { data: token } = await client.post("/api/v2/login/password", {
    phone: SAMPLE.phone,
    password: SAMPLE_PASSWORD,
  });
  const auth = device();
  const { data, error } = await auth.refreshSession({ refresh_token: token });
  expect(error).toBeNull();
  return { auth, token, session: data.session! };
}

const userInfo = (token: string) => client.get("/api/v1/user/info", token);

it("opens a session from the app's token, and both tokens work for the app's calls", async () => {
  const { auth, token, session } = await signedIn();
  // The refresh token stays the same, so the app can go on using the one it holds.
  expect(session).toMatchObject({
    refresh_token: token,
    user: { id: SAMPLE.id, phone: SAMPLE.phone, user_metadata: { name: SAMPLE.name } },
  });
  expect((await auth.getUser()).data.user?.id).toBe(SAMPLE.id);
  expect(await userInfo(session.access_token)).toMatchObject({ data: { user_id: SAMPLE.id } });

  const [header, , signature] = session.access_token.split(".");
  const claims = { sub: SAMPLE.id, session_id: "x", exp: session.expires_at };
  // Names a real person and a time that has not run out, but under the signature of the former
  // claims, so it must be refused.
  const forged = Buffer.from(JSON.stringify(claims)).toString("base64url");
  expect(await userInfo([header, forged, signature].join("."))).toMatchObject({ status: 401 });
});

it.each([
  ["local", [401, 200]],
  ["others", [200, 401]],
  ["global", [401, 401]],
] as const)("signs out with the scope %s", async (scope, statuses) => {
  // Two sessions of the same person. The expected statuses are in this order: the device that
  // signs out, then the other.
  const [here, there] = [await signedIn(), await signedIn()];
  expect((await here.auth.signOut({ scope })).error).toBeNull();
  // Asks with the app's tokens, so it shows that signing out here ends the login in the app as
  // well.
  const replies = await Promise.all([here, there].map(({ token }) => userInfo(token)));
  expect(replies.map(({ status }) => status)).toEqual(statuses);
});

it("tells a device whose session is gone that it is signed out", async () => {
  const { auth, token } = await signedIn();
  await client.post("/dev/expire", { phone: SAMPLE.phone });
  expect((await auth.getUser()).error?.name).toBe("AuthSessionMissingError");
  // A new device that has just the old token gets the server's own error code, not the library's
  // error for a missing session.
  const { error } = await device().refreshSession({ refresh_token: token });
  expect(error).toMatchObject({ status: 400, code: "refresh_token_not_found" });
});

it("signs up with a phone, a password and the code sent to it", async () => {
  const auth = device();
  const signUp = (phone: string) =>
    auth.signUp({ phone, password: "story2025", options: { data: { name: "新人" } } });
  expect((await signUp(SAMPLE.phone)).error).toMatchObject({ code: "phone_exists" });
  // The country code is taken off: the account's phone is the bare number. There is no session
  // until the code has been typed.
  const { data: pending } = await signUp(`+86${NEW}`);
  expect(pending).toMatchObject({ session: null, user: { phone: NEW } });
  const login = { phone: NEW, password: "story2025" };
  // The password alone doesn't open an account whose number is still unconfirmed.
  expect(await client.post("/api/v2/login/password", login)).toMatchObject({ status: 400 });

  const { code } = await client.get(`/dev/sms?phone=${NEW}`);
  // A stranger signs up the same number before its owner has typed the code.
  expect((await device().signUp({ phone: NEW, password: "stranger2025" })).error).toBeNull();
  // This code was sent for the stranger's sign-up. Neither the first device nor a new one can use
  // it, as it counts only on the device that asked for it.
  const { code: token } = await client.get(`/dev/sms?phone=${NEW}`);
  for (const typist of [auth, device()])
    expect((await typist.verifyOtp({ phone: NEW, token, type: "sms" })).error).not.toBeNull();
  // A device that has no sign-up under way can't ask for a code for this number, while the first
  // device still can.
  expect((await device().signInWithOtp({ phone: NEW })).error).not.toBeNull();
  expect((await auth.signInWithOtp({ phone: NEW })).error).toBeNull();
  const { code: further } = await client.get(`/dev/sms?phone=${NEW}`);
  expect(further).not.toBe(code);
  const { data } = await auth.verifyOtp({ phone: `+86${NEW}`, token: further, type: "sms" });
  // The same id as before the stranger came, with the name given at the first sign-up; the login
  // below shows that its password was kept too.
  expect(data.user).toMatchObject({ id: pending.user?.id, user_metadata: { name: "新人" } });
  expect(await client.post("/api/v2/login/password", login)).toMatchObject({ status: 200 });
});

it("keeps the password of somebody whose code comes before it is hashed", async () => {
  const login = { phone: NEW, password: "story2025" };
  let verified: Promise<{ status: number }> | undefined;
  // Needs a server of its own, for `onSms`. The callback can use `hasty` because no message is
  // sent until the constant has been set.
  const hasty = createServer({
    samples: "none",
    onSms(phone, token) {
      // Sent while the sign-up call is still under way, and not awaited here. The sign-up must
      // neither lose the password nor make the early code fail.
      verified = testClient(hasty).post("/auth/v1/verify", { phone, token, type: "sms" });
    },
  });
  await testClient(hasty).post("/auth/v1/signup", login);
  expect(await verified).toMatchObject({ status: 200 });
  expect(await testClient(hasty).post("/api/v2/login/password", login)).toMatchObject({
    status: 200,
  });
  await hasty.close();
});

// The sign in the second name is a zero-width space, which makes it look the same on screen as the
// name without it.
it.each([
  ["the house's own name", { name: "官方 · 客服" }],
  ["a name with invisible signs", { name: "林晚晴\u200B" }],
  ["a picture from elsewhere", { avatar_url: "https://elsewhere.example/me.png" }],
])("signs nobody up with %s", async (_, data) => {
  const { error } = await device().signUp({ phone: NEW, password: "story2025", options: { data } });
  expect(error).toMatchObject({ status: 400 });
});

it("links an account elsewhere once its owner agrees there, and unlinks it", async () => {
  const { auth } = await signedIn();
  // Lists the providers in the server's order, with the phone first.
  const providers = async () =>
    (await auth.getUserIdentities()).data!.identities.map(({ provider }) => provider);
  // Outside a browser the library just returns the address to go to, so the test can read the
  // state from it.
  const link = (redirectTo: string) =>
    auth.linkIdentity({ provider: "github", options: { redirectTo } });
  const home = `${new URL(url).origin}/profile/thirdlink`;

  expect((await link("https://elsewhere.example/")).error).not.toBeNull();
  const begin = async () => new URL((await link(home)).data.url!).searchParams.get("state");
  // Beginning again replaces the state, so this one is refused below even with the cookie that
  // matches it.
  const former = await begin();
  const state = await begin();
  expect(await providers()).toEqual(["phone"]);

  // Stands for the owner agreeing on the provider's page. By default the cookie carries the same
  // state as the address, as both are needed. Redirects are not followed, so that `location` can
  // be read.
  const answer = (to: string | null, cookie = `linking=${to}`) =>
    fetch(`${url}/callback?state=${to}&answer=yes`, {
      method: "POST",
      redirect: "manual",
      headers: { cookie },
    });
  // Refused for want of the cookie, but the state is not used up: the same one succeeds two steps
  // later.
  expect((await answer(state, "")).status).toBe(400);
  expect((await answer(former)).status).toBe(400);
  const agreed = await answer(state);
  expect(agreed.headers.get("location")).toBe(home);
  expect(await providers()).toEqual(["phone", "github"]);
  // A state works once; sending the same answer again links nothing.
  expect((await answer(state)).status).toBe(400);

  const { identities } = (await auth.getUserIdentities()).data!;
  // The second identity is the one just linked, by the order checked above.
  expect((await auth.unlinkIdentity(identities[1]!)).error).toBeNull();
  expect(await providers()).toEqual(["phone"]);
});
