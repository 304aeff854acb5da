/** Any name that contains one of these words, such as "x-oss-security-token". */
const NAME =
  /(?<![\w-])([\w-]*(?:token(?!s\b)|secret|signature|password|api_?key|access_?key|private_?key|credential|authorization|sms_?code|verif\w*code)[\w-]*|\bsign)/;
/**
 * What separates a name from its value. JSON inside a text has its quotes escaped, once more on each level.
 */
const SEPARATOR = /(\\*["']?\s*[:=]\s*)/;
/**
 * A quoted value, up to the next quote with as many escapes. In a text that was cut off there may be none.
 */
const QUOTED = /(?<escape>\\*)(?<quote>["']).*?(?:(?<!\\)\k<escape>\k<quote>|$)/;
const PLAIN = /(?:Bearer\s+)?[^\s&,;}"']+/;

const SECRET = new RegExp(
  `${NAME.source}${SEPARATOR.source}(?:${QUOTED.source}|${PLAIN.source})`,
  "gim",
);
const SECRET_NAME = new RegExp(`^${NAME.source}$`, "i");
/** Login tokens, recognised by their form, so that they need no name before them. */
const BARE_LOGIN = /\beyJ[\w-]+\.[\w-]+\.[\w-]*|(?<=\bBearer\s+)[\w.~+/=-]{16,}/g;

/** Replaces passwords, tokens and other secrets in a text with "***". */
export function maskSecrets(text: string): string {
  return text.replace(SECRET, "$1$2***").replace(BARE_LOGIN, "***");
}

export const isSecretName = (name: string): boolean => SECRET_NAME.test(name);

/** Formats a value as readable JSON, with its secrets masked. */
export const maskedJson = (value: unknown): string => JSON.stringify(value, masked, 2) ?? "";

function masked(name: string, value: unknown): unknown {
  if (isSecretName(name)) return "***";
  return typeof value === "string" ? maskSecrets(value) : value;
}
