const LINK_STARTS = ["intent://", "nimbo://", "zelk://", "https://", "http://"];
/**
 * The beginnings of the app's paths, to find one inside a sentence. If several occur, the first in this list
 * counts.
 */
const PATH_STARTS = ["/messages", "/my", "/create", "/post", "/circle", "/user"];
const QUOTES = ['""', "''", "“”", "‘’"];
const CLOSING_MARKS = /["'),\]}`]\s*$/;

/** Finds the link in a text from outside, such as a message or a push. */
export const AppLinkNormalizer = {
  /** Removes surrounding spaces, quotes and closing brackets. */
  sanitizeRaw(raw: string): string {
    let text = raw.trim();
    for (let before = ""; before !== text;) {
      before = text;
      text = withoutQuotes(text);
    }
    while (CLOSING_MARKS.test(text)) text = text.replace(CLOSING_MARKS, "").trim();
    return text;
  },

  /** Gives a link with its scheme, or a path of the app. Undefined if the text has neither. */
  normalizeToAppLink(raw: string): string | undefined {
    const link = linkIn(AppLinkNormalizer.sanitizeRaw(raw));
    if (!link) return undefined;
    if (link.startsWith("intent://")) return fromIntent(link);
    return link.startsWith("/") ? link.split("#Intent;")[0]?.trim() : link;
  },
};

function withoutQuotes(text: string): string {
  const isQuoted = QUOTES.some(([open = "", close = ""]) => {
    return text.length > 1 && text.startsWith(open) && text.endsWith(close);
  });
  return isQuoted ? text.slice(1, -1).trim() : text;
}

function linkIn(text: string): string | undefined {
  if (text.startsWith("/")) return text;
  const starts = LINK_STARTS.map((start) => text.indexOf(start)).filter((at) => at >= 0);
  if (starts.length > 0) return text.slice(Math.min(...starts));
  const path = PATH_STARTS.find((start) => text.includes(start));
  return path && text.slice(text.indexOf(path));
}

/** An Android intent link to one of our pages. Everything after "#" is meant for the phone. */
function fromIntent(link: string): string | undefined {
  const place = link.split("#")[0]?.replace("intent://", "").trim();
  return place ? `nimbo://${place}` : undefined;
}
