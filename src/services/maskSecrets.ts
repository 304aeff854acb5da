/** Any name with such a word in it, such as "x-oss-security-token". */
const SECRET =
  /([\w-]*(?:token|secret|signature|password|apikey|accesskeyid|credential|authorization)[\w-]*|\bsign)(["']?\s*[:=]\s*)("(?:[^"\\]|\\.)*"|'[^']*'|(?:Bearer\s+)?[^\s&,;}"']+)/gi;

/** The text without what would let its reader act in somebody's name. */
export function maskSecrets(text: string): string {
  return text.replace(SECRET, "$1$2***");
}
