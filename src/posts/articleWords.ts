const ADDRESS = /^https?:\/\/\S+$/i;

/** What a long article says, without its pictures. */
export function articleWords(article: string): string {
  const lines = article.split("\n").map((line) => line.trim());
  return lines.filter((line) => line && !ADDRESS.test(line)).join("\n");
}
