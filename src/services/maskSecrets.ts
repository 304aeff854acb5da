/** Any name with such a word in it, such as "x-oss-security-token". */
const NAME =
  /(?<![\w-])([\w-]*(?:token(?!s\b)|secret|signature|password|api_?key|access_?key|private_?key|credential|authorization|sms_?code|verif\w*code)[\w-]*|\bsign)/;
/** JSON that stands inside a text has its quotes escaped, once more for each text around it. */
const SEPARATOR = /(\\*["']?\s*[:=]\s*)/;
/** Up to the next quote that is escaped just as often; a text cut short has none. */
const QUOTED = /(?<escape>\\*)(?<quote>["']).*?(?:(?<!\\)\k<escape>\k<quote>|$)/;
const PLAIN = /(?:Bearer\s+)?[^\s&,;}"']+/;

const SECRET = new RegExp(
  `${NAME.source}${SEPARATOR.source}(?:${QUOTED.source}|${PLAIN.source})`,
  "gim",
);
const SECRET_NAME = new RegExp(`^${NAME.source}$`, "i");
/** A login tells itself by its form, whatever it is called. */
const BARE_LOGIN = /\beyJ[\w-]+\.[\w-]+\.[\w-]*|(?<=\bBearer\s+)[\w.~+/=-]{16,}/g;

/** The text without what would let its reader act in somebody's name. */
export function maskSecrets(text: string): string {
  return text.replace(SECRET, "$1$2***").replace(BARE_LOGIN, "***");
}

export const isSecretName = (name: string): boolean => SECRET_NAME.test(name);

/** The value as JSON for people to read, without secrets. */
export const maskedJson = (value: unknown): string => JSON.stringify(value, masked, 2) ?? "";

function masked(name: string, value: unknown): unknown {
  if (isSecretName(name)) return "***";
  return typeof value === "string" ? maskSecrets(value) : value;
}
