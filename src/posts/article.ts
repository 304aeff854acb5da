import { storedMedia } from "../media/storedMedia";

/** A paragraph, or the address of a picture among them. */
export interface ArticlePart {
  readonly kind: "text" | "image";
  readonly value: string;
}

export interface Article {
  readonly parts: readonly ArticlePart[];
  /** In their order, each once. */
  readonly imageUrls: readonly string[];
  /** The words alone. */
  readonly text: string;
}

const ADDRESS = /^https?:\/\/\S+$/i;

/**
 * Reads a long article out of a post's description: each line is a paragraph, or a picture if it is an
 * address in our own storage. Others may lie anywhere, and stay what their author typed.
 */
export function readArticle(description: string): Article {
  const lines = description
    .split("\n")
    .map((line) => line.trim())
    .filter(Boolean);
  const imageUrls = [...new Set(lines.filter(isImage))];
  const parts = lines
    .filter((line, index) => !isImage(line) || lines.indexOf(line) === index)
    .map((value): ArticlePart => ({ kind: isImage(value) ? "image" : "text", value }));
  return { parts, imageUrls, text: lines.filter((line) => !isImage(line)).join("\n") };
}

const isImage = (line: string) => ADDRESS.test(line) && storedMedia.isInOwnStorage(line);
