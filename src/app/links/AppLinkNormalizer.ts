/**
 * Finds an app link in pasted or passed text. The text is first stripped of quotes and closing
 * marks, then cut from where a link starts, and intent links are rewritten to the app's scheme.
 * Words after a link are kept, since only its start is searched for.
 */
const LINK_STARTS = ["intent://", "nimbo://", "zelk://", "https://", "http://"];
/**
 * Order matters: the first entry found anywhere in the text wins, so "先看 /circle 再看 /my/assets"
 * gives "/my/assets".
 */
const PATH_STARTS = ["/messages", "/my", "/create", "/post", "/circle", "/user"];
const QUOTES = ['""', "''", "“”", "‘’"];
const CLOSING_MARKS = /["'),\]}`]\s*$/;

export const AppLinkNormalizer = {
  sanitizeRaw(raw: string): string {
    let text = raw.trim();
    // Repeats until a pass changes nothing, which removes nested quotes.
    for (let before = ""; before !== text;) {
      before = text;
      text = withoutQuotes(text);
    }
    while (CLOSING_MARKS.test(text)) text = text.replace(CLOSING_MARKS, "").trim();
    return text;
  },

  normalizeToAppLink(raw: string): string | undefined {
    const link = linkIn(AppLinkNormalizer.sanitizeRaw(raw));
    if (!link) return undefined;
    if (link.startsWith("intent://")) return fromIntent(link);
    return link.startsWith("/") ? link.split("#Intent;")[0]?.trim() : link;
  },
};

function withoutQuotes(text: string): string {
  const isQuoted = QUOTES.some(([open = "", close = ""]) => {
    // The length check keeps a single quote mark from counting as both opening and closing.
    return text.length > 1 && text.startsWith(open) && text.endsWith(close);
  });
  return isQuoted ? text.slice(1, -1).trim() : text;
}

function linkIn(text: string): string | undefined {
  if (text.startsWith("/")) return text;
  const starts = LINK_STARTS.map((start) => text.indexOf(start)).filter((at) => at >= 0);
  // With several links, the text is cut at the earliest one.
  if (starts.length > 0) return text.slice(Math.min(...starts));
  const path = PATH_STARTS.find((start) => text.includes(start));
  return path && text.slice(text.indexOf(path));
}

/** "intent://post/5#Intent;end" gives "nimbo://post/5". */
function fromIntent(link: string): string | undefined {
  const place = link.split("#")[0]?.replace("intent://", "").trim();
  return place ? `nimbo://${place}` : undefined;
}
