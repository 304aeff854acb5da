/** Turns "杭州市" into "杭州", and "北京城区" into "北京". */
export function cityLabel(name: string): string {
  return name.trim().replace(/(城区|郊县)$|(?<=.)市$/, "");
}
