/** "第2，3集" is one. */
const END = /[。！？；!?;…\n]+|[，,](?!\s*[0-9]+\s*[集话])/;

/** A person says one thing after the other: what to write, what it is to be like, and thanks. */
export const clausesOf = (text: string): string[] =>
  text
    .split(END)
    .map((clause) => clause.trim())
    .filter((clause) => /[^\p{P}\s]/u.test(clause));
