/*
 * Drives the reset controller against the test server and checks what it tells the person when the
 * outcome isn't plain. Each case makes its own trouble after the code has arrived and before
 * submit(), then matches the last toast against the expected text. The first two cases have really
 * changed the password, the third hasn't.
 */
import { expect, it, vi } from "vitest";
import { SAMPLE_PASSWORD } from "../../../../server/sample/people";
import { environment } from "../../../api/environment";
import { resetPasswordBySms } from "../../../api/login";
import { session } from "../../../api/Session";
import { useTestServer } from "../../../api/testServer";
import { pages } from "../../../kernel/PageStack";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { PasswordResetController } from "./PasswordResetController";

vi.mock("../../../ui/showLoading", () => ({ showLoading: () => () => {} }));
vi.spyOn(pages, "reset").mockReturnValue();
const toast = vi.spyOn(CustomSnackBar, "showCenterToast").mockReturnValue();

const server = useTestServer({ samples: "people" });
const path = "/api/v2/login/reset/password/phone";

it.each([
  {
    what: "done when its answer is lost",
    person: 0,
    password: "lighthouse7",
    // The new password is in force but submit() gets no answer, so only a login with that password
    // can settle it.
    trouble: () => server.fail({ path, lose_answer: true }),
    told: /^密码重置成功/,
  },
  {
    what: "done when the browser has sent it twice",
    person: 1,
    password: "lighthouse7",
    trouble: resetPasswordBySms,
    told: /^密码重置成功/,
  },
  {
    what: "failed when the code has expired, though the password is the present one",
    person: 2,
    password: SAMPLE_PASSWORD,
    // Ten minutes pass. The old password is also the new one, so a login would succeed. The still
    // valid session is what shows that nothing was reset.
    trouble: async () => server.pass(10 * 60_000),
    told: /^重置失败: 验证码已过期/,
  },
] as const)("calls a reset $what", async ({ person, password, trouble, told }) => {
  const phone = await server.signIn(person);
  const reset = new PasswordResetController();
  reset.setPassword(password);
  reset.setConfirmation(password);
  await reset.sendSmsCode();
  const reply = await fetch(`${environment.apiRootUrl}/dev/sms?phone=${phone}`);
  const { code } = (await reply.json()) as { code: string };
  reset.proof.setCode(code);
  // Only resetPasswordBySms uses these arguments. It spends the code, so submit() then sends a
  // used one.
  await trouble(phone, code, password, password);
  const signedOut = vi.fn();
  const stop = session.signOuts.listen(signedOut);
  await reset.submit();
  expect(toast).toHaveBeenLastCalledWith(expect.stringMatching(told), expect.anything());
  // A logout would delete what the person hasn't sent yet.
  expect(signedOut).not.toHaveBeenCalled();
  stop();
  reset.scope.end();
});
