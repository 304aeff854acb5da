/*
 * Runs the registration controller against a test server, from the filled form to the signed-in
 * session. It covers lost answers, expired codes, steps back and leaving midway, and then how a
 * newcomer's access token is renewed. The session, the hosted login and the spies are shared by
 * all tests, so the setup resets them and fills in a new form each time.
 */
import { beforeEach, describe, expect, it, vi } from "vitest";
import { SAMPLE_PEOPLE } from "../../../../server/sample/people";
import { NetworkError } from "../../../api/ApiError";
import { hostedLogin } from "../../../api/HostedLogin";
import { environment } from "../../../api/environment";
import { loginWithPassword } from "../../../api/login";
import { request } from "../../../api/request";
import { session } from "../../../api/Session";
import { useTestServer } from "../../../api/testServer";
import { AT_TOP, CustomSnackBar } from "../../../ui/CustomSnackBar";
import { RegisterController } from "./RegisterController";

const server = useTestServer({ samples: "people" });
const toasts = vi.spyOn(CustomSnackBar, "showCenterToast");
const enterApp = vi.fn();
const returnToLogin = vi.fn();

/**
 * Raised before each use, so the first test gets 17100000001. A fresh number keeps a test from
 * meeting an account that an earlier one has made.
 */
let newcomer = 17_100_000_000;
let register: RegisterController;

beforeEach(async () => {
  await session.logout();
  await hostedLogin.signOut();
  // Clears the recorded calls but leaves the toast spy in place.
  vi.clearAllMocks();
  register = new RegisterController({ enterApp, returnToLogin });
  register.onOpen();
  register.setAnswer("username", "沈知夏");
  register.setAnswer("password", "wave2026");
  register.setAnswer("confirmPassword", "wave2026");
  register.setPhone(String(++newcomer));
  register.toggleAgreeToProtocol();
});

/**
 * Takes the place of reading the text message: the development endpoint tells the code sent to
 * this number.
 */
async function codeFor(phone: string): Promise<string> {
  const reply = await fetch(`${environment.apiRootUrl}/dev/sms?phone=${phone}`);
  return ((await reply.json()) as { code: string }).code;
}

it("signs the newcomer in once their phone is proven, and not before", async () => {
  const { phone } = register.answers;
  await register.handleRegister();
  expect(register.step).toBe("verification");
  expect(session.isAuthenticated).toBe(false);

  // Five digits are one too few, so the controller refuses the code by itself.
  register.setCaptcha("12345");
  await register.handleRegister();
  expect(register.errors.captcha).toBe("请输入6位验证码");

  register.setCaptcha(await codeFor(phone));
  await register.handleRegister();
  expect(enterApp).toHaveBeenCalledOnce();
  expect(session.currentUser?.phone).toContain(phone);
  // Ending the scope runs the cleanup that onOpen has registered. The password login after it
  // shows that a finished registration survives this.
  register.scope.end();
  await expect(loginWithPassword(phone, "wave2026")).resolves.toBeTruthy();
});

it("signs the newcomer in even if the answer to the code is lost", async () => {
  await register.handleRegister();
  register.setCaptcha(await codeFor(register.answers.phone));
  // The verification fails for the controller although the server has handled it, so the way in
  // leads through recoverRegistration and the password.
  await server.fail({ path: "/auth/v1/verify", lose_answer: true });
  await register.handleRegister();
  expect(enterApp).toHaveBeenCalledOnce();
  expect(session.currentUser?.phone).toContain(register.answers.phone);
});

const call = () => request("GET", "/api/v1/user/info");

describe("a newcomer's calls", () => {
  const HOUR_MS = 60 * 60_000;

  beforeEach(async () => {
    await register.handleRegister();
    register.setCaptcha(await codeFor(register.answers.phone));
    await register.handleRegister();
    // Only the date is faked. Real timers keep running, so requests can still finish while the
    // clock jumps by hours.
    vi.useFakeTimers({ toFake: ["Date"] });
    // Vitest runs a function returned from beforeEach as the cleanup after the test.
    return () => void vi.useRealTimers();
  });

  it("carry the access token, which is renewed once when it has run out", async () => {
    const first = session.getAccessToken();
    expect(first).toBe(hostedLogin.currentSession?.access_token);

    vi.advanceTimersByTime(2 * HOUR_MS);
    await session.restoreV2AccessToken();
    const renewals = vi.spyOn(hostedLogin, "signIn");
    // Both calls start with a token that has run out, and they have to share one renewal instead
    // of starting two.
    await Promise.all([call(), call()]);
    expect(renewals).toHaveBeenCalledOnce();
    expect(session.getAccessToken()).toBe(hostedLogin.currentSession?.access_token);
  });

  it("end the login when its renewal is refused, but not when it fails for another reason", async () => {
    vi.advanceTimersByTime(2 * HOUR_MS);
    // A 429 says nothing about whether the login is still valid. The second call must therefore
    // succeed with the login that was kept.
    await server.fail({ path: "/auth/v1/token", status: 429 });
    await expect(call()).rejects.toThrow(NetworkError);
    await call();

    // Now the server refuses the renewal itself, which has to end the session as well as fail the
    // call.
    await server.expire(register.answers.phone);
    vi.advanceTimersByTime(2 * HOUR_MS);
    await expect(call()).rejects.toMatchObject({ status: 401 });
    expect(session.isAuthenticated).toBe(false);
  });

  it("don't bring back a login that has ended during its renewal", async () => {
    vi.advanceTimersByTime(2 * HOUR_MS);
    // Logging out has to work on this side even though the server answers it with an error, and
    // the renewal running beside it must not store a new session afterwards.
    await server.fail({ path: "/auth/v1/logout", status: 500 });
    await Promise.all([call(), session.logout()]);
    expect(session.isAuthenticated).toBe(false);
  });
});

it("cancels the login if the person leaves while the code is being checked", async () => {
  const { phone } = register.answers;
  await register.handleRegister();
  register.setCaptcha(await codeFor(phone));
  // Not awaited, so that the scope ends while the check is still under way.
  const checking = register.handleRegister();
  register.scope.end();
  // Forgets the toast about the sent code, so the expectations below see only what happens after
  // leaving.
  vi.clearAllMocks();
  await checking;
  expect(session.isAuthenticated).toBe(false);
  expect(enterApp).not.toHaveBeenCalled();
  expect(toasts).not.toHaveBeenCalled();
});

it("sends another code, and registers nobody twice, after a step back", async () => {
  const { phone } = register.answers;
  await register.handleRegister();
  const first = await codeFor(phone);
  // Leads to verificationMethod, where submitting signs up again with the same answers.
  register.goToPreviousStep();
  await register.handleRegister();
  expect(register.step).toBe("verification");

  const second = await codeFor(phone);
  expect(second).not.toBe(first);
  register.setCaptcha(second);
  await register.handleRegister();
  expect(enterApp).toHaveBeenCalledOnce();
});

it("sends another code for the same sign-up once the first has run out", async () => {
  const { phone } = register.answers;
  await register.handleRegister();
  const first = await codeFor(phone);
  // Six minutes on the server's clock are enough for the first code to run out.
  server.pass(6 * 60_000);
  // The spy lets requests through and records them. A lone call to the otp path proves that no
  // second sign-up was made. It is restored before codeFor fetches again.
  const calls = vi.spyOn(globalThis, "fetch");
  await register.sendCaptcha();
  expect(calls.mock.calls.map(([url]) => new URL(String(url)).pathname)).toEqual(["/auth/v1/otp"]);
  calls.mockRestore();
  expect(toasts.mock.lastCall?.[0]).toContain("验证码已发送");

  // Tries the expired code, then the new one. The check at the top of the second round shows that
  // the first code let nobody in.
  for (const code of [first, await codeFor(phone)]) {
    expect(enterApp).not.toHaveBeenCalled();
    register.setCaptcha(code);
    await register.handleRegister();
  }
  expect(enterApp).toHaveBeenCalledOnce();
});

it("keeps the present login if the page closes before the code is entered", async () => {
  await server.signIn();
  const member = session.currentUser;
  // This only requests a code. Until one is verified, the member's session must remain the very
  // same object.
  await register.handleRegister();
  register.scope.end();
  expect(session.currentUser).toBe(member);
});

it("shows everything that is wrong in the form, without asking the server", async () => {
  // A new controller drops the answers from the setup, so name, confirmation and agreement are
  // missing. The password has 7 characters, one too few, and the phone has 11 digits but begins
  // with 12.
  register = new RegisterController({ enterApp, returnToLogin });
  register.setAnswer("password", "234567a");
  register.setPhone("12345678901");
  await register.handleRegister();
  expect(register.errors).toEqual({
    username: "请输入用户名",
    password: "密码至少需要8个字符，包含字母和数字",
    confirmPassword: "两次输入的密码不一致",
    phone: "请输入有效的手机号",
  });
  expect(toasts).toHaveBeenCalledWith("请阅读并同意服务协议和隐私政策", AT_TOP);
});

it("says that a number is taken, and returns to the login", async () => {
  // This number belongs to one of the sample people the server starts with.
  register.setPhone(SAMPLE_PEOPLE[0].phone);
  await register.handleRegister();
  expect(toasts).toHaveBeenCalledWith("该手机号已被注册，请使用其他手机号或直接登录", AT_TOP);
  expect(returnToLogin).toHaveBeenCalledOnce();
});
