import type { Paragraph } from "./readingOf";

/** Headings stand apart. Lines end as every phone and computer reads them. */
export function writeText(paragraphs: readonly Paragraph[]): Blob {
  const lines = paragraphs.map(({ kind, text }, index) => {
    const isHeading = kind === "chapter" || kind === "scene";
    return index > 0 && isHeading ? `\r\n${text}` : text;
  });
  // The mark tells editors that guess that these are Chinese signs.
  return new Blob(["\uFEFF", lines.join("\r\n"), "\r\n"], { type: "text/plain;charset=utf-8" });
}
