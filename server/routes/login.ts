/*
 * Registers the routes that sign people in by password or SMS code, register them and reset their
 * passwords. Handlers read and check the body first, then test the password or redeem the code
 * under the sender's address, and only then change accounts. Signing in and registering end in
 * `backend.logIn`, whose result is the answer; a reset gives no token.
 */
import type { FastifyInstance } from "fastify";
import type { Backend } from "../Backend";
import { ok } from "../envelope";
import { Fields } from "../Fields";
import { checkPasswordRule, hashPassword } from "../people/passwords";
import { readPhone } from "../people/phone";
import { Refusal } from "../Refusal";
import { isSampleAccount, SAMPLE_PASSWORD } from "../sample/people";

export function loginRoutes(app: FastifyInstance, backend: Backend): void {
  const { accounts, guesses, smsCodes } = backend;

  app.post("/api/v2/login/password", async (request) => {
    const body = new Fields(request.body);
    const [phone, password] = [body.text("phone", 64), body.text("password", 64)];
    const account = await guesses.from(request.ip, () =>
      accounts.withPassword(phone, password, request.ip),
    );
    // Comes after the password check, so a wrong password for a sample account gets the usual
    // refusal.
    if (!backend.hasSampleLogins && password === SAMPLE_PASSWORD && isSampleAccount(account))
      throw new Refusal(400, "示例账号请用验证码登录");
    return ok(backend.logIn(account));
  });

  app.post("/api/v2/login/phone", (request) => {
    const body = new Fields(request.body);
    const phone = readPhone(body);
    smsCodes.redeem(phone, body.text("sms_code", 6), request.ip);
    // The code has proved that the number is the caller's, so an unknown number gets an account
    // without a password.
    const account = accounts.withPhone(phone) ?? accounts.add(accounts.draft(phone));
    return ok(backend.logIn(account));
  });

  app.post("/api/v2/login/phone/sms", (request) => {
    smsCodes.send(readPhone(new Fields(request.body)), request.ip);
    return ok();
  });

  app.post("/api/v2/login/register/password", async (request) => {
    const body = new Fields(request.body);
    const phone = readPhone(body);
    const password = readNewPassword(body);
    // Redeeming spends the code, so it must follow the password checks. Otherwise a typo would
    // cost the person a new SMS.
    smsCodes.redeem(phone, body.text("sms_code", 6), request.ip);
    const passwordHash = await hashPassword(password);
    const account = accounts.add(accounts.draft(phone, { passwordHash }));
    return ok(backend.logIn(account));
  });

  app.post("/api/v2/login/reset/password/phone", async (request) => {
    const body = new Fields(request.body);
    const phone = readPhone(body);
    const password = readNewPassword(body);
    smsCodes.redeem(phone, body.text("sms_code", 6), request.ip);
    const account = accounts.withPhone(phone);
    if (!account) throw new Refusal(400, "该手机号尚未注册");
    await accounts.setPassword(account, password);
    // Ends sessions opened with the old password, too.
    backend.signOutEverywhere(account.id);
    return ok();
  });
}

function readNewPassword(body: Fields): string {
  const password = body.text("password", 64);
  checkPasswordRule(password);
  if (body.text("confirm_password", 64) !== password)
    throw new Refusal(400, "两次输入的密码不一致");
  return password;
}
