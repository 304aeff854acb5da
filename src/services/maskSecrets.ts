/** Any name with such a word in it, such as "x-oss-security-token". */
const NAME =
  /([\w-]*(?:token|secret|signature|password|apikey|accesskeyid|credential|authorization)[\w-]*|\bsign)/;
/** JSON that stands inside a text has its quotes escaped, once more for each text around it. */
const SEPARATOR = /(\\*["']?\s*[:=]\s*)/;
/** Up to the next quote that is escaped just as often; a text cut short has none. */
const QUOTED = /(?<escape>\\*)(?<quote>["']).*?(?:(?<!\\)\k<escape>\k<quote>|$)/;
const PLAIN = /(?:Bearer\s+)?[^\s&,;}"']+/;

const SECRET = new RegExp(
  `${NAME.source}${SEPARATOR.source}(?:${QUOTED.source}|${PLAIN.source})`,
  "gim",
);

/** The text without what would let its reader act in somebody's name. */
export function maskSecrets(text: string): string {
  return text.replace(SECRET, "$1$2***");
}
