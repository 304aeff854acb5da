/** The pixels in 1rem at the default text size. */
const REM = 10;

/**
 * Reads the sizes that a style sheet exports (`@value line: 1.8rem`), in pixels, for layouts that are
 * computed before rendering. `textScale` is the user's text size, where 1 is the default.
 */
export function sizesIn(styles: Readonly<Record<string, string>>, textScale: number) {
  return (name: string): number => {
    const size = styles[name]!;
    return parseFloat(size) * (size.endsWith("rem") ? REM * textScale : 1);
  };
}
