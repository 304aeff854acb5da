export const barColours = new Map<object, string>();

export function colourBrowserBars(): void {
  const meta = document.querySelector<HTMLMetaElement>("meta[name=theme-color]");
  const [colour = getComputedStyle(document.body).backgroundColor] = barColours.values();
  if (meta) meta.content = colour;
}
