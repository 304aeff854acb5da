/**
 * Turns a failed sign-up or resend into a text for people. Name, code, status and message are
 * joined into one lower-case string, and the first rule whose patterns all match it supplies the
 * text. Narrow rules must therefore stand above broad ones: the rule with CODE alone would hide
 * the two before it if it came first.
 */
type Rule = readonly [text: string, ...everyOneFits: RegExp[]];

const CODE = /otp|verification code|验证码/;
const EMAIL = /email|邮箱/;
const PHONE = /phone|手机号/;
const TAKEN = /already|exists|已存在|已注册/;

/** The first rule whose patterns all match the failure applies. */
const SIGN_UP_RULES: readonly Rule[] = [
  ["验证码无效或已过期，请重新获取验证码", CODE, /invalid|expired|无效|过期/],
  ["验证码已被使用，请重新获取验证码", CODE, /already|used|已使用/],
  ["验证码错误，请检查验证码是否正确", CODE],
  ["该邮箱已被注册，请使用其他邮箱或直接登录", EMAIL, TAKEN],
  ["邮箱验证失败，请检查邮箱地址是否正确", EMAIL],
  ["该手机号已被注册，请使用其他手机号或直接登录", PHONE, TAKEN],
  ["手机号验证失败，请检查手机号是否正确", PHONE],
  ["密码不符合要求，请检查密码格式", /password|密码/],
  ["名字不可用，请设置2-32字符，不包括@<>/等无效字符", /名字|字符/],
  ["网络连接失败，请检查网络后重试", /network|connection|fetch|timeout|网络/],
  ["注册失败，请检查验证码或邮箱/手机号是否正确", /403/],
  ["操作过于频繁，请稍后再试", /429/],
];

const SEND_RULES: readonly Rule[] = [
  ["手机号验证功能暂未开放，请使用邮箱注册", /otp_disabled|phone_verification_disabled/],
  ["手机号格式不支持或功能未配置，请使用其他注册方式", /422/],
  ["发送过于频繁，请稍后再试", /429|too_many_requests/],
  ["注册已过期，请返回上一步重新提交", /expired/],
];

export function signUpFailure(failure: unknown): string {
  return textFor(failure, SIGN_UP_RULES) ?? "注册失败，请稍后重试或联系客服";
}

export function sendFailure(failure: unknown): string {
  return textFor(failure, SEND_RULES) ?? "发送验证码失败，请稍后重试";
}

/**
 * Missing parts join as empty text. The code phone_exists, for example, fits both PHONE and TAKEN.
 * Patterns need lower case, and a null or undefined failure would throw.
 */
function textFor(failure: unknown, rules: readonly Rule[]): string | undefined {
  const { name, code, status, message } = failure as Record<string, unknown>;
  const said = [name, code, status, message].join(" ").toLowerCase();
  return rules.find(([, ...patterns]) => patterns.every((pattern) => pattern.test(said)))?.[0];
}
