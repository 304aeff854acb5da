const PAIR = "light-dark(";

const root = document.documentElement;
const texts = new Map<string, Promise<string>>();
const prefersDark = matchMedia("(prefers-color-scheme: dark)");
/** The root element's inline style: `look` as the app set it, and `painted` as rewritten here. */
let look = "";
let painted: string | undefined;

/**
 * For browsers without `light-dark()`, such as Safari before 17.5. Adds copies of the style sheets, in which
 * each `light-dark()` pair is replaced by its colour for the current theme.
 */
export function polyfillLightDark(): void {
  const sheets = new MutationObserver(() => void paint());
  sheets.observe(document.head, { childList: true });
  prefersDark.addEventListener("change", () => void paint());
  new MutationObserver(takeLook).observe(root, { attributeFilter: ["style"] });
  takeLook();
}

function takeLook(): void {
  const { cssText } = root.style;
  if (cssText === painted) return;
  look = cssText;
  void paint();
}

async function paint(): Promise<void> {
  root.style.cssText = withoutPairs(look);
  painted = root.style.cssText;
  const links = document.head.querySelectorAll<HTMLLinkElement>("link[rel=stylesheet]");
  await Promise.all([...links].map(paintAgain));
}

async function paintAgain(link: HTMLLinkElement): Promise<void> {
  const text = await (texts.get(link.href) ?? read(link.href));
  if (!text.includes(PAIR)) return;
  const known = link.nextElementSibling;
  const style = known?.matches("style[data-painted]") ? known : document.createElement("style");
  style.setAttribute("data-painted", "");
  const colours = withoutPairs(text);
  if (style.textContent !== colours) style.textContent = colours;
  if (style !== known) link.after(style);
}

function read(sheet: string): Promise<string> {
  const text = fetch(sheet).then((reply) => reply.text());
  texts.set(sheet, text);
  return text;
}

function withoutPairs(css: string): string {
  const scheme = /color-scheme:\s*([a-z ]+)/.exec(look)?.[1]?.trim() ?? "light";
  const isDark = scheme === "dark" || (scheme !== "light" && prefersDark.matches);
  let text = css;
  for (let start = text.indexOf(PAIR); start >= 0; start = text.indexOf(PAIR, start)) {
    const [light, dark, end] = pairAt(text, start + PAIR.length);
    text = text.slice(0, start) + (isDark ? dark : light) + text.slice(end);
  }
  return text;
}

/**
 * Splits a `light-dark()` pair at the comma between its colours, which may have brackets and commas
 * themselves.
 */
function pairAt(text: string, start: number): [light: string, dark: string, end: number] {
  let depth = 0;
  let comma = start;
  let end = start;
  for (; depth >= 0; end++) {
    if (text[end] === "(") depth++;
    else if (text[end] === ")") depth--;
    else if (text[end] === "," && depth === 0) comma = end;
  }
  return [text.slice(start, comma), text.slice(comma + 1, end - 1), end];
}
