import { Hct, SchemeTonalSpot, argbFromHex, hexFromArgb } from "@material/material-color-utilities";

/** The colours that views take from the person's seed colour, as style properties. */
export function colorScheme(seed: string, dark: boolean): Record<string, string> {
  const scheme = new SchemeTonalSpot(Hct.fromInt(argbFromHex(seed)), dark, 0);
  const colours = {
    "--page": scheme.surface,
    "--on-page": scheme.onSurface,
    "--primary": scheme.primary,
    "--on-primary": scheme.onPrimary,
    "--secondary": scheme.secondary,
    "--secondary-container": scheme.secondaryContainer,
    "--outline": scheme.outlineVariant,
  };
  return Object.fromEntries(
    Object.entries(colours).map(([name, argb]) => [name, hexFromArgb(argb)]),
  );
}
