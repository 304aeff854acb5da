import fontUrl from "chinese-font?url";
import PdfFile from "pdfkit";
import type { Paragraph } from "./paragraphsOf";

/** The font size of each kind of paragraph, and the space before it, in points. */
const STYLES = {
  title: { size: 24, before: 0 },
  chapter: { size: 16, before: 18 },
  scene: { size: 12.5, before: 10 },
  text: { size: 11, before: 4 },
  line: { size: 11, before: 4 },
};

const MARGIN = 56;
const INDENT = 22;
/** The least space for a heading and some text below it. If there is less, the heading starts a new page. */
const ROOM_BELOW_HEADING = 60;
/** Matches most emoji. The font lacks nearly all of these. */
const EMOJI = /\p{Emoji_Presentation}|\u200D|\uFE0F/gu;

export async function writePdf(paragraphs: readonly Paragraph[]): Promise<Blob> {
  const reply = await fetch(fontUrl);
  if (!reply.ok) throw new Error("字体加载失败，请检查网络");
  const info = { Title: paragraphs[0]?.text ?? "" };
  const pdf = new PdfFile({ size: "A4", margin: MARGIN, info, font: "" });
  const written = collect(pdf);
  pdf.registerFont("chinese", await reply.arrayBuffer()).font("chinese");
  for (const paragraph of paragraphs) write(pdf, paragraph);
  pdf.end();
  return written;
}

function write(pdf: PDFKit.PDFDocument, { kind, text }: Paragraph): void {
  const { size, before } = STYLES[kind];
  const isHeading = size > STYLES.text.size;
  if (isHeading && pdf.y + before + ROOM_BELOW_HEADING > pdf.page.height - MARGIN) pdf.addPage();
  else pdf.y += before;
  pdf.fontSize(size).text(text.replace(EMOJI, ""), MARGIN + (kind === "line" ? INDENT : 0), pdf.y, {
    width: pdf.page.width - 2 * MARGIN - (kind === "line" ? INDENT : 0),
    lineGap: size * 0.25,
  });
}

function collect(pdf: PDFKit.PDFDocument): Promise<Blob> {
  const parts: Uint8Array<ArrayBuffer>[] = [];
  return new Promise((resolve, reject) => {
    pdf.on("data", (part: Uint8Array<ArrayBuffer>) => parts.push(part));
    pdf.on("end", () => resolve(new Blob(parts, { type: "application/pdf" })));
    pdf.on("error", reject);
  });
}
