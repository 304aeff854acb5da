/** "第2，3集" is one, and "写第2集 要有追车" two. */
const END =
  /[。！？；!?;…\n]+|[，,](?!\s*[0-9]+\s*[集话])|(?<=[\p{Script=Han}\d]{4}) +(?!的)(?=[\p{Script=Han}\d]{3})/u;

/** The text with other words in the place of some clauses. Where none are left, the stop goes as well. */
export const withClauses = (text: string, others: readonly (readonly [string, string])[]): string =>
  others
    .reduce((left, [clause, instead]) => left.replace(clause, () => instead), text)
    .replace(/([，,。！!；;])[，,。！!；;\s]+/g, "$1")
    .replace(/^[，,。！!？?；;：:\s]+|[，,。；;\s]+$/g, "");

/** A person says one thing after the other: what to write, what it is to be like, and thanks. */
export const clausesOf = (text: string): string[] =>
  text
    .split(END)
    .map((clause) => clause.trim())
    .filter((clause) => /[^\p{P}\s]/u.test(clause));
