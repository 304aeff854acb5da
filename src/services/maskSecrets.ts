/**
 * Any name that contains one of these words, such as "x-oss-security-token". The ending "tokens" doesn't
 * count, as in "max_tokens".
 */
const NAME =
  /(?<![\w-])([\w-]*(?:token(?!s\b)|secret|signature|password|api_?key|access_?key|private_?key|credential|authorization|sms_?code|verif\w*code)[\w-]*)/;
/**
 * What separates a name from its value: "=" or ":", perhaps after a quote. In nested JSON, quotes have
 * backslashes before them.
 */
const SEPARATOR = /(\\*["']?\s*[:=]\s*)/;
/** If the text was cut off, the closing quote may be missing. */
const QUOTED = /(?<escape>\\*)(?<quote>["']).*?(?:(?<!\\)\k<escape>\k<quote>|$)/;
const PLAIN = /(?:Bearer\s+)?[^\s&,;}"']+/;

const SECRET = new RegExp(
  `${NAME.source}${SEPARATOR.source}(?:${QUOTED.source}|${PLAIN.source})`,
  "gim",
);
const SECRET_NAME = new RegExp(`^${NAME.source}$`, "i");
/** Login tokens without a name, recognised by how they begin or by the word "Bearer" before them. */
const BARE_LOGIN = /\beyJ[\w-]+\.[\w-]+\.[\w-]*|(?<=\bBearer\s+)[\w.~+/=-]{16,}/g;
/** The `sign` of a payment. That of a person is a sentence about them. */
const PAYMENT_SIGN = /(?<=\bsign\W{1,9})[\w%+/=-]{20,}/g;

export function maskSecrets(text: string): string {
  return text.replace(SECRET, "$1$2***").replace(BARE_LOGIN, "***").replace(PAYMENT_SIGN, "***");
}

export const isSecretName = (name: string): boolean => SECRET_NAME.test(name);

export const maskedJson = (value: unknown): string => JSON.stringify(value, masked, 2) ?? "";

function masked(name: string, value: unknown): unknown {
  if (isSecretName(name)) return "***";
  if (typeof value !== "string") return value;
  // Some values are secret only under their name.
  return maskSecrets(`${name}:${value}`).slice(name.length + 1);
}
