import { storedMedia } from "../media/storedMedia";

export interface ArticlePart {
  readonly kind: "text" | "image";
  readonly value: string;
}

export interface Article {
  readonly parts: readonly ArticlePart[];
  readonly imageUrls: readonly string[];
  readonly text: string;
}

const ADDRESS = /^https?:\/\/\S+$/i;

/** A line of a long article is a paragraph or, if it is an address in our own storage, a picture. */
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
