/** The pixels in 1rem at the default text size. */
const REM = 10;

/**
 * Gives sizes from a style sheet in pixels: `@value line: 1.8rem` gives 18 for "line". `textScale` is the
 * user's text size, where 1 is the default.
 */
export function sizesIn(styles: Readonly<Record<string, string>>, textScale: number) {
  return (name: string): number => {
    const size = styles[name]!;
    return parseFloat(size) * (size.endsWith("rem") ? REM * textScale : 1);
  };
}
