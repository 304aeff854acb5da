/** A city as people say it: without what it is in the books. */
export function cityLabel(name: string): string {
  return name.trim().replace(/(城区|郊县)$|(?<=.)市$/, "");
}
