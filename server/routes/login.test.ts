/*
 * Runs the login routes through simulated requests and checks tokens, guess limits, SMS codes,
 * registration, deletion and password resets. A new server with sample people is made before each
 * test and closed after it. Time stands still unless a test moves the shared `now`, so waits of
 * minutes or months take no real time. Most requests go through `client`; tests about who is
 * asking use `from` and `stranger`, which set the sender's address.
 */
import { afterEach, beforeEach, describe, expect, it } from "vitest";
import { createServer } from "../createServer";
import { SAMPLE_PASSWORD, SAMPLE_PEOPLE } from "../sample/people";
import { testClient } from "../testClient";

const SAMPLE = SAMPLE_PEOPLE[0].phone;
/**
 * Must belong to no sample account, as tests expect it to be refused at password login and free
 * for registration.
 */
const NEW = "13900001234";
const MINUTE = 60_000;

let now: number;
let app: ReturnType<typeof createServer>;
let client: ReturnType<typeof testClient>;

beforeEach(() => {
  now = Date.UTC(2025, 0, 1);
  // The clock is a closure over `now`, so a later `now += ...` reaches the server that is already
  // running.
  app = createServer({ hasDevCalls: true, clock: () => now, samples: "people" });
  client = testClient(app);
});
afterEach(() => app.close());

const login = (phone: string, password: string) =>
  client.post("/api/v2/login/password", { phone, password });
const smsLogin = (phone: string, sms_code: string) =>
  client.post("/api/v2/login/phone", { phone, sms_code });
const send = (phone: string) => client.post("/api/v2/login/phone/sms", { phone });
/**
 * The address has to differ from the one `client` sends from, or owner and stranger would share
 * their limits. `from` is declared below, which works because this runs only after the module has
 * loaded.
 */
const stranger = (url: string, payload: object) => from("10.0.0.9", url, payload);
/**
 * Resolves to the raw response, so callers check `statusCode`, not the `status` and `data` that
 * `client` gives.
 */
const from = (remoteAddress: string, url: string, payload: object) =>
  app.inject({ method: "POST", url, payload, remoteAddress });
const userInfo = (token?: string) => client.get("/api/v1/user/info", token);

/**
 * Gives a code that is certain to be wrong. A fixed guess would be right once in a while and make
 * a test fail at random.
 */
function otherCode(code: string): string {
  return code === "000000" ? "111111" : "000000";
}

describe("password login", () => {
  it("gives a token that works for 30 days after its last use", async () => {
    const { data: token } = await login(SAMPLE, SAMPLE_PASSWORD);
    for (let month = 0; month < 2; month++) {
      // Each step ends one millisecond before the 30 days are over. The second one lies almost 60
      // days after the login, so it passes only if the first use renewed the token.
      now += 30 * 24 * 60 * MINUTE - 1;
      expect(await userInfo(token)).toMatchObject({ status: 200, data: { phone: SAMPLE } });
    }
    // The limit itself is already too late: a token unused for exactly 30 days is refused.
    now += 30 * 24 * 60 * MINUTE;
    expect(await userInfo(token)).toMatchObject({ status: 401, success: false });
  });

  it("doesn't tell a wrong number from a wrong password, and stops guessing", async () => {
    // Shared by both cases, so an answer that gave away which numbers have accounts would fail
    // here.
    const refused = { status: 400, success: false, error_msg: "手机号或密码错误" };
    expect(await login(NEW, SAMPLE_PASSWORD)).toMatchObject(refused);
    // Ten wrong tries still get the normal refusal. The next one gets 429 although its password is
    // right, so the limit is checked ahead of the password's result.
    for (let tries = 0; tries < 10; tries++)
      expect(await login(SAMPLE, "wrong1234")).toMatchObject(refused);
    expect(await login(SAMPLE, SAMPLE_PASSWORD)).toMatchObject({ status: 429 });
    now += 10 * MINUTE;
    expect(await login(SAMPLE, SAMPLE_PASSWORD)).toMatchObject({ status: 200 });
  });
});

it("a stranger's wrong tries don't lock out the owner", async () => {
  // Eleven tries are one more than the ten allowed above, so the stranger is past the limit while
  // the owner isn't.
  for (let tries = 0; tries < 11; tries++)
    await stranger("/api/v2/login/password", { phone: SAMPLE, password: "wrong1234" });
  expect(await login(SAMPLE, SAMPLE_PASSWORD)).toMatchObject({ status: 200 });

  // Six requests exceed the five that one sender may make for a number, yet the owner can still
  // get a code afterwards.
  for (let sent = 0; sent < 6; sent++) await stranger("/api/v2/login/phone/sms", { phone: SAMPLE });
  const sms_code = await client.smsCode(SAMPLE);
  // Five wrong tries would spend a code if the owner made them. Six from elsewhere must leave it
  // usable.
  for (let tries = 0; tries < 6; tries++)
    await stranger("/api/v2/login/phone", { phone: SAMPLE, sms_code: otherCode(sms_code) });
  expect(await smsLogin(SAMPLE, sms_code)).toMatchObject({ status: 200 });
});

it("many strangers don't lock out the owner from where they have signed in before", async () => {
  const [home, phone] = ["2001:db8::1", SAMPLE];
  const path = "/api/v2/login/phone";
  // Makes this network known for the account. The successes expected at the end depend on it.
  await from(home, "/api/v2/login/password", { phone, password: SAMPLE_PASSWORD });
  // Each address asks just once, so only a limit counted across addresses can come into play.
  for (let sent = 0; sent < 15; sent++) await from(`10.0.1.${sent}`, `${path}/sms`, { phone });
  // Reads the code that the strangers' requests led to, without asking for another.
  const { code: sms_code } = await client.get(`/dev/sms?phone=${phone}`);
  for (let tries = 0; tries < 100; tries++) {
    // Spreads the tries over ten addresses, ten each: try 37 comes from 10.0.0.7.
    const address = `10.0.0.${tries % 10}`;
    await from(address, "/api/v2/login/password", { phone, password: "wrong1234" });
    await from(address, path, { phone, sms_code: otherCode(sms_code) });
  }

  // Addresses that differ only in their last 64 bits belong to one household.
  const sent = await from("2001:db8::2", `${path}/sms`, { phone });
  expect(sent.statusCode).toBe(200);
  // The code was read before the request just above, so asking again must not make an earlier code
  // useless.
  expect((await from("2001:db8::3", path, { phone, sms_code })).statusCode).toBe(200);
  const body = { phone, password: SAMPLE_PASSWORD };
  // Differs from home in the fourth group, which is within the first 64 bits, so it counts as
  // another network. The right password doesn't help it.
  const newcomer = await from("2001:db8:0:1::1", "/api/v2/login/password", body);
  expect(newcomer.statusCode).toBe(429);
  expect((await from(home, "/api/v2/login/password", body)).statusCode).toBe(200);
});

it("where others reach the server, the published password opens no sample account", async () => {
  // Needs its own server, as the shared one lets sample accounts in by password. `afterEach`
  // doesn't know it, hence the separate close.
  const open = createServer({ hasSampleLogins: false, samples: "people" });
  const refused = { status: 400, error_msg: "示例账号请用验证码登录" };
  const body = { phone: SAMPLE, password: SAMPLE_PASSWORD };
  expect(await testClient(open).post("/api/v2/login/password", body)).toMatchObject(refused);
  await open.close();
});

describe("SMS codes", () => {
  it("sign in an unknown number with a new account, the same one next time", async () => {
    const first = await smsLogin(NEW, await client.smsCode(NEW));
    const second = await smsLogin(NEW, await client.smsCode(NEW));
    const { data: account } = await userInfo(first.data);
    expect(account).toMatchObject({ phone: NEW });
    // Comparing the whole account shows that the second login found the first one's account and
    // didn't add another.
    expect((await userInfo(second.data)).data).toEqual(account);
  });

  it("work once, for five minutes, with at most five wrong tries", async () => {
    const expired = { status: 400, error_msg: "验证码已过期，请重新获取" };

    const used = await client.smsCode(NEW);
    await smsLogin(NEW, used);
    // A spent code gets the same answer as one that is too old.
    expect(await smsLogin(NEW, used)).toMatchObject(expired);

    const late = await client.smsCode(NEW);
    // Exactly five minutes is already too late.
    now += 5 * MINUTE;
    expect(await smsLogin(NEW, late)).toMatchObject(expired);

    const guessed = await client.smsCode(NEW);
    const texts = [];
    for (let tries = 0; tries < 5; tries++)
      texts.push((await smsLogin(NEW, otherCode(guessed))).error_msg);
    // The fifth wrong try is the one that voids the code, so even the right code then counts as
    // expired. A new code starts with new tries.
    expect(texts).toEqual([...Array(4).fill("验证码错误"), "验证码错误次数过多，请重新获取"]);
    expect(await smsLogin(NEW, guessed)).toMatchObject(expired);
    expect(await smsLogin(NEW, await client.smsCode(NEW))).toMatchObject({ status: 200 });
  });

  it("are refused for what is no mobile number, and when asked for too often", async () => {
    expect(await send("12345")).toMatchObject({ status: 422, success: false });
    for (let sent = 0; sent < 5; sent++) expect(await send(NEW)).toMatchObject({ status: 200 });
    expect(await send(NEW)).toMatchObject({ status: 429, error: "too_many_requests" });
    // Another number still gets its code from the same sender, so the limit that was hit belongs
    // to the number.
    expect(await send("13900005678")).toMatchObject({ status: 200 });
  });
});

const form = { phone: NEW, password: "story2025", confirm_password: "story2025" };
/**
 * Changes are spread last, so they replace the valid defaults.
 */
const register = (changes: object) =>
  client.post("/api/v2/login/register/password", { ...form, ...changes });

describe("registration", () => {
  it("makes an account that can sign in with its password", async () => {
    expect(await register({ sms_code: await client.smsCode(NEW) })).toMatchObject({ status: 200 });
    expect(await login(NEW, form.password)).toMatchObject({ status: 200 });
  });

  // "abc1234" has seven characters, one too few; "storyteller" is long enough but has no digit.
  // Both break the same rule and get the same text.
  it.each([
    ["a short password", { password: "abc1234", confirm_password: "abc1234" }, "8至32位"],
    ["no digit", { password: "storyteller", confirm_password: "storyteller" }, "8至32位"],
    ["another confirmation", { confirm_password: "story2026" }, "不一致"],
  ])("refuses %s and leaves the code unspent", async (_, changes, text) => {
    const sms_code = await client.smsCode(NEW);
    const refused = await register({ sms_code, ...changes });
    expect(refused).toMatchObject({ status: 400, error_msg: expect.stringContaining(text) });
    // Sends the same code again, which succeeds only if the refused request didn't redeem it.
    expect(await register({ sms_code })).toMatchObject({ status: 200 });
  });

  it("refuses a number that has an account", async () => {
    const refused = await register({ phone: SAMPLE, sms_code: await client.smsCode(SAMPLE) });
    expect(refused).toMatchObject({ status: 400, error_msg: "该手机号已注册，请直接登录" });
    // The old password still works, so the refused registration didn't overwrite it.
    expect(await login(SAMPLE, SAMPLE_PASSWORD)).toMatchObject({ status: 200 });
  });
});

it("an account that is to be deleted can't be entered any more, and says why", async () => {
  const { data: token } = await login(SAMPLE, SAMPLE_PASSWORD);
  await client.post("/api/v1/user/delete", {}, token);
  const refused = { status: 403, error_msg: "该账号已申请注销" };
  expect(await userInfo(token)).toMatchObject({ status: 401 });
  expect(await login(SAMPLE, SAMPLE_PASSWORD)).toMatchObject(refused);
  expect(await smsLogin(SAMPLE, await client.smsCode(SAMPLE))).toMatchObject(refused);
  const sms_code = await client.smsCode(SAMPLE);
  // Registration says `phone_exists` as for any taken number, but with the text about the
  // deletion.
  const refusal = { status: 400, error: "phone_exists", error_msg: refused.error_msg };
  expect(await register({ phone: SAMPLE, sms_code })).toMatchObject(refusal);
});

it("a password reset signs the account out everywhere", async () => {
  const { data: token } = await login(SAMPLE, SAMPLE_PASSWORD);
  // A second person's token shows that the reset ends one account's sessions, not everybody's.
  const { data: othersToken } = await login(SAMPLE_PEOPLE[1].phone, SAMPLE_PASSWORD);
  const reset = await client.post("/api/v2/login/reset/password/phone", {
    phone: SAMPLE,
    sms_code: await client.smsCode(SAMPLE),
    password: "changed2025",
    confirm_password: "changed2025",
  });
  expect(reset).toMatchObject({ status: 200, success: true });
  expect(await userInfo(token)).toMatchObject({ status: 401 });
  expect(await userInfo(othersToken)).toMatchObject({ status: 200 });
  expect(await login(SAMPLE, SAMPLE_PASSWORD)).toMatchObject({ status: 400 });
  expect(await login(SAMPLE, "changed2025")).toMatchObject({ status: 200 });
});
