/** Shortens the official name of a city to the everyday one, without a suffix such as "市". */
export function cityLabel(name: string): string {
  return name.trim().replace(/(城区|郊县)$|(?<=.)市$/, "");
}
