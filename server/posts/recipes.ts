/** Also within a text, since some recipes hold an earlier run's parameters as JSON or as a query. */
const ADDRESS = /(https?:\/\/|\/media\/)[\w\-.~:/?#@!$&()*+,;=%]*|https?%3A%2F%2F[\w\-.~%]*/gi;

/** Everybody can read what a work was made with: no file that its maker had uploaded for it is named there. */
export function withoutFiles(recipe: object): Record<string, unknown> {
  return JSON.parse(JSON.stringify(recipe), (_, value: unknown) => {
    if (typeof value === "string") return value && (value.replace(ADDRESS, "") || undefined);
    return Array.isArray(value) ? value.filter((each) => each !== undefined) : value;
  });
}
