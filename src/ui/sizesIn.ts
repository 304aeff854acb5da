/** What 1rem is at the usual text size. */
const REM = 10;

/**
 * The sizes that a style sheet names (`@value line: 1.8rem`), in pixels, for those who must know them
 * before anything is drawn. `textScale` is how much larger than usual the person wants texts.
 */
export function sizesIn(styles: Readonly<Record<string, string>>, textScale: number) {
  return (name: string): number => {
    const size = styles[name]!;
    return parseFloat(size) * (size.endsWith("rem") ? REM * textScale : 1);
  };
}
