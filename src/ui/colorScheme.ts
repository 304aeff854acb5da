/*
 * Derives a set of CSS custom properties from one hex colour. The same roles are worked out for a
 * light and a dark scheme, then paired as `light-dark(…)`, so the browser picks the right one
 * without a new calculation.
 */
import { Hct, SchemeTonalSpot, argbFromHex, hexFromArgb } from "@material/material-color-utilities";

export function colorScheme(seed: string): Record<string, string> {
  const light = coloursOf(seed, false);
  const dark = coloursOf(seed, true);
  // Both maps come from `coloursOf` and have the same names, hence the `!`.
  return Object.fromEntries(
    Object.entries(light).map(([name, colour]) => [
      name,
      `light-dark(${hexFromArgb(colour)}, ${hexFromArgb(dark[name]!)})`,
    ]),
  );
}

function coloursOf(seed: string, isDark: boolean): Record<string, number> {
  const scheme = new SchemeTonalSpot(Hct.fromInt(argbFromHex(seed)), isDark, 0);
  return {
    "--page": scheme.surface,
    "--on-page": scheme.onSurface,
    "--primary": scheme.primary,
    "--on-primary": scheme.onPrimary,
    "--secondary": scheme.secondary,
    "--secondary-container": scheme.secondaryContainer,
  };
}
