/*
 * Checks how a login begins, is renewed, expires and ends, against a test server whose clock and
 * failures the tests control. The tests share one `session`, so each starts with a logout. What
 * the device has stored is checked through a second `Session` that restores itself from there, as
 * after a restart or in another tab.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { SAMPLE_PASSWORD, SAMPLE_PEOPLE } from "../../server/sample/people";
import { environment } from "./environment";
import { hostedLogin } from "./HostedLogin";
import { loginWithPassword } from "./login";
import { getMessageHome } from "./messages";
import { request } from "./request";
import { Session, session } from "./Session";
import { useTestServer } from "./testServer";

const server = useTestServer({ samples: "people" });
const DAY_MS = 24 * 60 * 60_000;
const askForLogin = vi.fn();
session.loginRequests.listen(askForLogin);

beforeEach(async () => {
  await session.logout();
  askForLogin.mockClear();
});

/**
 * Also makes the shared `hostedLogin` read its session from the device again.
 */
async function restarted(): Promise<Session> {
  const next = new Session();
  await next.restoreV2AccessToken();
  return next;
}

/**
 * Asks the server directly, so that a refusal neither renews nor ends the login in `session`.
 */
async function statusOf(token = ""): Promise<number> {
  const headers = { Authorization: `Bearer ${token}` };
  return (await fetch(`${environment.apiRootUrl}/api/v1/user/info`, { headers })).status;
}

it("is there again after a restart, until the person logs out", async () => {
  const phone = await server.signIn();
  expect((await restarted()).currentUser?.phone).toBe(phone);
  await session.logout();
  expect((await restarted()).isAuthenticated).toBe(false);
});

it("ends only once when several calls find it expired, and without a sign-out", async () => {
  const signedOut = vi.fn();
  const stop = session.signOuts.listen(signedOut);
  await server.expire(await server.signIn());
  // `handleUnauthorized` clears the current login before it asks for a new one, so a second
  // refusal of the same token returns early.
  const calls = await Promise.allSettled([getMessageHome(), getMessageHome()]);
  expect(calls.map(({ status }) => status)).toEqual(["rejected", "rejected"]);
  expect(askForLogin).toHaveBeenCalledOnce();
  // The stored login is deleted in the background, after the calls have failed.
  await vi.waitFor(async () => expect((await restarted()).isAuthenticated).toBe(false));
  // Nobody is signed in any more, so this logout has no person to send to `signOuts`.
  await session.logout();
  expect(signedOut).not.toHaveBeenCalled();
  stop();
});

it("keeps the pages for a person whose login expired, until they sign out or somebody else signs in", async () => {
  await server.expire(await server.signIn(0));
  const lost = vi.fn();
  const stop = session.onOwnerChange(lost);
  // The expiry clears the login but leaves `ownerId`, so the same person's return is no change of
  // owner.
  await getMessageHome().catch(() => {});
  await server.signIn(0);
  expect(lost).not.toHaveBeenCalled();
  await server.signIn(1);
  expect(lost).toHaveBeenCalledTimes(1);
  await session.logout();
  expect(lost).toHaveBeenCalledTimes(2);
  stop();
});

it("goes on as long as it is used at least once a month", async () => {
  await server.signIn();
  // Three gaps of 29 days make 87 days, so the login lasts only if the calls in between prolong
  // it.
  for (let month = 0; month < 3; month++) {
    server.pass(29 * DAY_MS);
    await getMessageHome();
  }
  server.pass(31 * DAY_MS);
  await expect(getMessageHome()).rejects.toMatchObject({ status: 401 });
});

it("is renewed when the server calls a token expired that is valid by the phone's clock", async () => {
  const { phone } = SAMPLE_PEOPLE[0];
  // Unlike `signIn`, this stores when the token expires, without which `renewRefused` does
  // nothing.
  await session.signInHosted(await loginWithPassword(phone, SAMPLE_PASSWORD));
  server.pass(DAY_MS / 2);
  await getMessageHome();
  expect(session.isAuthenticated).toBe(true);
});

it("survives the late refusal of a former login", async () => {
  await server.expire(await server.signIn(0));
  await server.fail({ path: "/api/v1/user/message/home", delay_ms: 1500 });
  // Goes out with the first person's token. The failure is caught at once, since it may arrive
  // before anything awaits it.
  const late = getMessageHome().catch((failure: unknown) => failure);
  const phone = await server.signIn(1);
  expect(await late).toMatchObject({ status: 401 });
  expect(session.currentUser?.phone).toBe(phone);
  // The refused token is no longer the current one, so `handleUnauthorized` ignores it.
  expect(askForLogin).not.toHaveBeenCalled();
});

it("stays as it was when the hosted login refuses", async () => {
  const phone = await server.signIn(0);
  await server.fail({ path: "/auth/v1/token", status: 400 });
  // `beginLogin` waits for the hosted login before it changes anything, so a refusal leaves both
  // memory and device alone.
  await expect(server.signIn(1)).rejects.toThrow();
  expect(session.currentUser?.phone).toBe(phone);
  expect((await restarted()).currentUser?.phone).toBe(phone);
});

it("belongs to the later of two overlapping sign-ins, and so does the hosted login", async () => {
  await server.fail({ path: "/auth/v1/token", delay_ms: 300 });
  const people = SAMPLE_PEOPLE.slice(0, 2);
  const [first, last] = await Promise.all(
    people.map(({ phone }) => loginWithPassword(phone, SAMPLE_PASSWORD)),
  );
  // Both calls take their number before their first `await`. This one is therefore outdated when
  // its answer comes, whichever answer is first.
  const slow = session.signIn(first!).catch((failure: unknown) => failure);
  await session.signIn(last!);
  expect(await slow).toBeInstanceOf(Error);
  const { phone } = people[1]!;
  expect(session.currentUser?.phone).toBe(phone);
  expect(hostedLogin.currentSession?.user.id).toBe(session.currentUser?.id);
  expect((await restarted()).currentUser?.phone).toBe(phone);
  // `restarted` has just reloaded the hosted login, so this checks the stored session, while the
  // same line above checked the one in memory.
  expect(hostedLogin.currentSession?.user.id).toBe(session.currentUser?.id);
});

it("ends on the device at once, and on the server as soon as that can be told", async () => {
  await server.signIn();
  const token = session.getAccessToken();
  await server.fail({ path: "/auth/v1/logout", status: 500 });
  await session.logout();
  expect((await restarted()).isAuthenticated).toBe(false);
  // The server could not be told, so it still accepts the token. The device keeps the ended
  // session under a key of its own for another try.
  expect(await statusOf(token)).toBe(200);

  await server.signIn();
  // The app does this at its next start.
  hostedLogin.endFormer();
  await vi.waitFor(async () => expect(await statusOf(token)).toBe(401));
  // Ending the former session must leave the new one of the same person alone.
  expect(await statusOf(session.getAccessToken())).toBe(200);
});

// `leaving` lists the expected calls of the `signOuts` listener, each as its list of arguments. An
// empty list means that it isn't called.
it.each([
  { newcomer: "somebody else", index: 1, leaving: [[SAMPLE_PEOPLE[0].id]] },
  { newcomer: "the same person", index: 0, leaving: [] },
] as const)("gives way to $newcomer who signs in", async ({ index, leaving }) => {
  await server.signIn(0);
  // The tab is restored before the next sign-in, so it still holds the former token.
  const [former, tab] = [session.getAccessToken()!, await restarted()];
  const signedOut = vi.fn();
  const stop = session.signOuts.listen(signedOut);
  await server.signIn(index);
  stop();
  expect(signedOut.mock.calls).toEqual(leaving);
  await vi.waitFor(async () => expect(await statusOf(former)).toBe(401));

  // Another tab may learn from the server that the former login has ended.
  await tab.endLogin(former);
  // `endLogin` finds another token than the refused one on the device and leaves it there.
  expect((await restarted()).getAccessToken()).toBe(session.getAccessToken());
});

it("words each kind of failure for the person", async () => {
  const path = "/api/v1/user/info";
  await expect(request("GET", path)).rejects.toThrow("请先登录");
  // The answer takes 200 ms, ten times as long as the call may wait.
  await server.fail({ path, delay_ms: 200 });
  await expect(request("GET", path, { timeoutMs: 20 })).rejects.toThrow("请求超时");
});
