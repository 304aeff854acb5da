/**
 * Takes the first link block out of a text and returns the trimmed rest with the link, or the text
 * unchanged if there is no usable block.
 */
export interface EmbeddedLink {
  readonly title: string;
  readonly href: string;
}

/** Such as `{{title: …, href: …}}`, with or without dollar signs around it. */
const BLOCK = /\$(\{\{.*?\}\})\$|(\{\{.*?\}\})/s;

export function splitEmbeddedLink(text: string): { text: string; link?: EmbeddedLink } {
  const block = BLOCK.exec(text);
  const link = block && parseBlock((block[1] ?? block[2] ?? "").slice(2, -2));
  return link ? { text: text.replace(BLOCK, "").trim(), link } : { text };
}

function parseBlock(inner: string): EmbeddedLink | undefined {
  const values = inner.split(",").map((part): [string, string] => {
    const [key = "", ...value] = part.split(":");
    return [key.trim().toLowerCase(), withoutQuotes(value.join(":").trim())];
  });
  const { title, href } = Object.fromEntries(values);
  // An empty title or href makes the block plain text.
  return title && href ? { title, href } : undefined;
}

const withoutQuotes = (text: string) => text.replace(/^["'](.*)["']$/s, "$1");
