/*
 * Tests the login page's controller against a real server that runs in this process, with sample
 * people and an in-memory IndexedDB. Codes that the server would send by SMS land in `sent`, where
 * the tests read them. The session, the storage and the server are shared by all tests, so
 * `beforeEach` logs out, restores the consent setting, and makes a new controller with an unused
 * phone number. Toasts and the two callbacks are observed to see what the person would notice.
 */
import "fake-indexeddb/auto";
import { afterAll, beforeAll, beforeEach, expect, it, vi } from "vitest";
import { createServer } from "../../../server/createServer";
import { SAMPLE_PASSWORD, SAMPLE_PEOPLE } from "../../../server/sample/people";
import { environment } from "../../api/environment";
import { session } from "../../api/Session";
import { inviteCode } from "../../saved/inviteCode";
import { GStorage } from "../../storage/GStorage";
import { writeSetting } from "../../storage/settings";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { LoginController } from "./LoginController";

/**
 * Has an account already, unlike the numbers from `newcomer`.
 */
const MEMBER = SAMPLE_PEOPLE[0].phone;
const sent: { phone: string; code: string }[] = [];
const server = createServer({
  hasDevCalls: true,
  samples: "people",
  onSms: (phone, code) => sent.push({ phone, code }),
});
const toasts = vi.spyOn(CustomSnackBar, "showCenterToast");
const enterApp = vi.fn();
/**
 * Agrees unless a test overrides it for one call.
 */
const askForConsent = vi.fn(async () => true);

let login: LoginController;
/** Each test gets a phone number of its own, since the server limits how many codes a number gets. */
let newcomer = 13_900_000_000;

beforeAll(async () => {
  // Port 0 lets the system pick a free one.
  environment.apiRootUrl = await server.listen({ host: "127.0.0.1", port: 0 });
  await GStorage.init();
});
afterAll(() => server.close());

beforeEach(async () => {
  await session.logout();
  await writeSetting("privacyAccepted", true);
  // Forgets the recorded calls but leaves the consent mock's default answer in place.
  vi.clearAllMocks();
  // Emptied in place, because the server's callback pushes to this same array.
  sent.length = 0;
  login = new LoginController({ askForConsent, enterApp });
  login.setPhone(String(++newcomer));
});

const lastToast = () => toasts.mock.lastCall?.[0];

/**
 * Makes the server answer a request to `path` with `status`, to test refusals that the sample data
 * can't cause.
 */
const failNext = (path: string, status: number) =>
  fetch(`${environment.apiRootUrl}/dev/faults`, {
    method: "POST",
    headers: { "Content-Type": "application/json" },
    body: JSON.stringify({ path, status }),
  });

function fillPasswordForm(phone: string, password: string) {
  login.setMode("password");
  login.setPhone(phone);
  login.setPassword("password", password);
}

it("signs a newcomer in with a code", async () => {
  await login.sendSmsCode();
  expect(login).toMatchObject({
    mode: "verificationCodeInput",
    proof: { countdown: { secondsLeft: 60 } },
  });

  // The spaces imitate a pasted code; the login has to accept it all the same.
  login.proof.setCode(` ${sent[0]?.code} `);
  await login.doSmsCodeLogin();
  expect(session.currentUser?.phone).toBe(login.phone);
  expect(GStorage.userInfo.get("phone")).toBe(login.phone);
  expect(enterApp).toHaveBeenCalledOnce();
});

it("offers a new code at once after too many wrong guesses", async () => {
  await login.sendSmsCode();
  // Picks a guess that is wrong even if the real code happens to be all zeros.
  login.proof.setCode(sent[0]?.code === "000000" ? "111111" : "000000");
  for (let tries = 0; tries < 5; tries++) {
    // Checked before each of the five guesses, so the first four mustn't end the countdown.
    expect(login.proof.countdown.isRunning).toBe(true);
    await login.doSmsCodeLogin();
  }
  // The fifth wrong guess clears the code and ends the wait, so the next request goes out without
  // 60 seconds passing.
  expect(login).toMatchObject({ proof: { code: "", countdown: { isRunning: false } } });
  await login.sendSmsCode();
  expect(sent).toHaveLength(2);
});

it("sends one code for a double tap", async () => {
  // Both calls start before either has its answer, so the countdown can't be what stops the
  // second.
  await Promise.all([login.sendSmsCode(), login.sendSmsCode()]);
  expect(sent).toHaveLength(1);
});

it("lets a corrected number get its code at once, even while the first code is being sent", async () => {
  const corrected = String(++newcomer);
  await login.sendSmsCode();
  login.setPhone(corrected);
  // The wait belonged to the former number.
  expect(login.proof.countdown.isRunning).toBe(false);

  const sending = login.sendSmsCode();
  // The number changes while the code is on its way. The answer must not start a countdown for the
  // new number, and the code still goes to the number that was entered at the tap.
  login.setPhone(String(++newcomer));
  await sending;
  expect(login.proof.countdown.isRunning).toBe(false);
  expect(sent.at(-1)?.phone).toBe(corrected);
});

// The server sends a code to the registered number, and the refusal comes with `doRegister`. The
// phone number is kept, so the person needn't type it again.
it("changes from the registration to the login if the number has an account already", async () => {
  login.setMode("register");
  login.setPhone(MEMBER);
  login.setPassword("registerPassword", "story2025");
  login.setPassword("registerConfirmPassword", "story2025");
  await login.sendRegisterSmsCode();
  login.proof.setCode(sent[0]?.code ?? "");
  await login.doRegister();
  expect(lastToast()).toBe("该手机号已注册，请直接登录");
  expect(login).toMatchObject({ mode: "verificationCodeInitial", phone: MEMBER });
});

it("stays on the form that the person has chosen while the code was being sent", async () => {
  const sending = login.sendSmsCode();
  // The answer arrives after this change and mustn't move the person on to the code input.
  login.setMode("password");
  await sending;
  expect(login.mode).toBe("password");
});

it("runs an action only after consent, which also ticks the box", async () => {
  const action = vi.fn(async () => {});
  // Refuses once; later calls fall back to the default consent.
  askForConsent.mockResolvedValueOnce(false);
  await login.ensureAgreement(action);
  expect(action).not.toHaveBeenCalled();
  expect(login.agreeToProtocol).toBe(false);

  await login.ensureAgreement(action);
  // The box is ticked by now, so this call runs the action without asking. That makes two
  // questions for three calls.
  await login.ensureAgreement(action);
  expect(action).toHaveBeenCalledTimes(2);
  expect(login.agreeToProtocol).toBe(true);
  expect(askForConsent).toHaveBeenCalledTimes(2);

  // Withdrawing the stored consent brings the question back, even though the box was ticked
  // before.
  await writeSetting("privacyAccepted", false);
  await login.ensureAgreement(action);
  expect(askForConsent).toHaveBeenCalledTimes(3);
});

it("shows why a password was refused, and leaves the form as it was", async () => {
  fillPasswordForm(MEMBER, "wrong1234");
  await login.doPasswordLogin();
  expect(lastToast()).toBe("手机号或密码错误");
  expect(login).toMatchObject({ password: "wrong1234", proof: { isSubmitting: false } });
  expect(enterApp).not.toHaveBeenCalled();
});

// The server accepts the password here, but the login's second step fails. No token or user data
// may remain from the first step, and the person sees a single message.
it("signs nobody in if the hosted login refuses", async () => {
  await failNext("/auth/v1/token", 400);
  fillPasswordForm(MEMBER, SAMPLE_PASSWORD);
  await login.doPasswordLogin();
  expect(session.getAccessToken()).toBeUndefined();
  expect(GStorage.userInfo.get("phone")).not.toBe(MEMBER);
  expect(enterApp).not.toHaveBeenCalled();
  expect(toasts).toHaveBeenCalledOnce();
});

it("signs nobody in once the page has closed", async () => {
  fillPasswordForm(MEMBER, SAMPLE_PASSWORD);
  const loggingIn = login.doPasswordLogin();
  // Ends the scope while the request is under way, so an answer that comes late must not create a
  // session.
  login.scope.end();
  await loggingIn;
  expect(session.isAuthenticated).toBe(false);
});

it("creates an account with an invite code, and signs in to it afterwards", async () => {
  // Stored with spaces around it, yet pending as "friend" below.
  await inviteCode.keep(" friend ");
  login.setMode("register");
  login.setPassword("registerPassword", "story2025");
  login.setPassword("registerConfirmPassword", "story2025");
  await login.sendRegisterSmsCode();
  expect(login.mode).toBe("registerVerifyCode");

  const code = sent[0]?.code ?? "";
  login.proof.setCode(code === "000000" ? "111111" : "000000");
  await login.doRegister();
  expect(lastToast()).toBe("验证码错误");
  // A failed registration must not use up the invite code, since the person will try again.
  expect(inviteCode.pending).toBe("friend");

  login.proof.setCode(code);
  await login.doRegister();
  expect(login.mode).toBe("verificationCodeInitial");
  // Registering creates the account but no session; the person still has to log in.
  expect(session.isAuthenticated).toBe(false);
  // The code has served its purpose and mustn't be applied to another account.
  expect(inviteCode.pending).toBeNull();

  fillPasswordForm(login.phone, "story2025");
  await login.doPasswordLogin();
  expect(session.isAuthenticated).toBe(true);
});
