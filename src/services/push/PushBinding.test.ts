/*
 * Tests when and for whom `PushBinding` reports the device to the server. The session and the push
 * API are replaced, and each call of `initHome` notes who was signed in at that moment. Fake
 * timers let the tests step through the retry waits. Each test begins with "lin" signed in and a
 * freshly started binding, and can set `answer` to delay or fail the reports.
 */
import { runInAction } from "mobx";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { initHome } from "../../api/push";
import { Scope } from "../../kernel/Scope";
import { PushBinding } from "./PushBinding";

/**
 * Vitest moves `vi.mock` above the imports, so the session its factory uses must be created in a
 * hoisted block. MobX is loaded dynamically there because the static imports haven't run yet.
 */
const { session } = await vi.hoisted(async () => {
  const { observable, reaction } = await import("mobx");
  const signedIn = observable({ currentUser: undefined as { id: string } | undefined });
  const onPersonChange = (listener: () => void) => reaction(() => signedIn.currentUser, listener);
  return { session: Object.assign(signedIn, { onPersonChange }) };
});
vi.mock("../../api/Session", () => ({ session }));
vi.mock("../../api/push", () => ({
  initHome: vi.fn(),
  fetchGetuiConfig: async () => ({ appKey: "key", appSecret: "secret" }),
}));

/** The id of the person who was signed in at each report. */
let reports: (string | undefined)[];
/**
 * Read at each report, so a test can still replace it before the first `settle`.
 */
let answer: () => Promise<void>;
let scope: Scope;

const signIn = (id?: string) =>
  runInAction(() => void (session.currentUser = id ? { id } : undefined));
/**
 * Advancing by zero runs the waiting promise callbacks and the timers that are already due,
 * without reaching a retry.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);

beforeEach(() => {
  vi.useFakeTimers();
  // Hides the warning that this runtime has no storage for secrets.
  vi.spyOn(console, "warn").mockImplementation(() => {});
  reports = [];
  answer = async () => {};
  vi.mocked(initHome).mockImplementation(() => {
    reports.push(session.currentUser?.id);
    return answer();
  });
  signIn("lin");
  scope = new Scope();
  new PushBinding().start(scope);
});

afterEach(() => scope.end());

it("binds the device to the person who signs in, and to nobody after a logout", async () => {
  await settle();
  signIn();
  await settle();
  signIn("chen");
  await settle();
  expect(reports).toEqual(["lin", undefined, "chen"]);
});

// While the report for "lin" is unanswered, "chen" and then "su" sign in. Both wait for that
// answer, but the sign-in of "su" ends the attempt for "chen", so only "su" is reported.
it("lets no late report for the former account come after the newest", async () => {
  let arrive: (() => void) | undefined;
  answer = () => new Promise((resolve) => (arrive = resolve));
  await settle();
  signIn("chen");
  signIn("su");
  await settle();
  expect(reports).toEqual(["lin"]);
  arrive?.();
  await settle();
  expect(reports).toEqual(["lin", "su"]);
});

it("tries again after a failure, until the consent is taken back", async () => {
  answer = () => Promise.reject(new Error("offline"));
  await settle();
  // The first failure is followed by a wait of 5000 ms and the second by 15,000 ms. One
  // millisecond before that there are still two reports.
  await vi.advanceTimersByTimeAsync(5000);
  await vi.advanceTimersByTimeAsync(14_999);
  expect(reports).toHaveLength(2);
  await vi.advanceTimersByTimeAsync(1);
  expect(reports).toHaveLength(3);
  scope.end();
  // Longer than the longest retry wait of 300,000 ms, so a surviving timer would show up as a
  // fourth report.
  await vi.advanceTimersByTimeAsync(600_000);
  expect(reports).toHaveLength(3);
});
