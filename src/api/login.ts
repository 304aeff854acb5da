/*
 * Signs people in, registers accounts and resets passwords by phone number. The logins send their
 * request through `post` and take the token out of the reply with `tokenIn`; it is handed to the
 * caller and not kept here. The calls that can create an account also send the attribution fields,
 * and report the registration once they have succeeded.
 */
import { isRecord } from "../kernel/RecordReader";
import { attributionFields, getDeviceModel, reportRegister } from "./attribution";
import { environment } from "./environment";
import { perform, requestReply } from "./request";
import { emptyAnswer } from "./tasks";

interface Registration {
  phone: string;
  smsCode: string;
  password: string;
  confirmPassword: string;
  inviteCode?: string;
}

export async function sendPhoneSms(phone: string): Promise<void> {
  await post("/api/v2/login/phone/sms", { phone });
}

/** Gives the token for `session.signIn`. */
export async function loginWithPassword(phone: string, password: string): Promise<string> {
  const phone_model = await getDeviceModel();
  return tokenIn(await post("/api/v2/login/password", { phone, password, phone_model }));
}

/** Gives the token for `session.signIn`. Creates an account if the phone number has none. */
export async function loginWithPhoneCode(phone: string, smsCode: string): Promise<string> {
  const reply = await post("/api/v2/login/phone", {
    phone,
    sms_code: smsCode,
    channel: environment.channel,
    ...(await attributionFields()),
    phone_model: await getDeviceModel(),
  });
  // Comes before the report, so that a reply without a token throws and nothing is reported.
  const token = tokenIn(reply);
  reportRegister();
  return token;
}

/**
 * Gives no token, so registering alone doesn't sign the person in.
 */
export async function registerWithPassword(registration: Registration): Promise<void> {
  await post("/api/v2/login/register/password", {
    phone: registration.phone,
    sms_code: registration.smsCode,
    password: registration.password,
    confirm_password: registration.confirmPassword,
    channel: environment.channel,
    ...(await attributionFields()),
    user_code: registration.inviteCode || undefined,
  });
  reportRegister();
}

export async function resetPasswordBySms(
  phone: string,
  smsCode: string,
  password: string,
  confirmPassword: string,
): Promise<void> {
  const body = { phone, sms_code: smsCode, password, confirm_password: confirmPassword };
  await perform("POST", "/api/v2/login/reset/password/phone", { body });
}

/**
 * `takesText` lets replies through that aren't JSON, such as a bare token.
 */
function post(path: string, body: object): Promise<unknown> {
  return requestReply("POST", path, { body, anonymous: true, takesText: true });
}

/**
 * The token may be the whole reply or its `data`. The pattern takes visible ASCII except "<", so
 * "a.b-c_d=" passes while a page of HTML, a sentence with spaces or Chinese text doesn't.
 */
function tokenIn(reply: unknown): string {
  const token = isRecord(reply) ? reply.data : reply;
  // A token has only plain characters, unlike a message from a proxy.
  if (typeof token === "string" && /^[!-;=-~]+$/.test(token.trim())) return token.trim();
  // A proxy's text becomes the error's message; a reply that claims success gets the text given
  // here.
  throw emptyAnswer(reply, "响应格式错误：未找到 token");
}
