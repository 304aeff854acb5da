export const barColours = new Map<object, string>();

/** Waits for the next frame, since to read a colour now would cost a slow phone a layout of its own. */
export function colourBrowserBars(): void {
  requestAnimationFrame(() => {
    const meta = document.querySelector<HTMLMetaElement>("meta[name=theme-color]");
    const [colour = getComputedStyle(document.body).backgroundColor] = barColours.values();
    if (meta) meta.content = colour;
  });
}
