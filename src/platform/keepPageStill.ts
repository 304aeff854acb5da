/**
 * To show a field at the lower edge, browsers push the whole page up behind the keyboard. Where the field
 * rises by itself, this keeps the page in its place until the field loses the focus.
 */
export function keepPageStill(field: HTMLElement): void {
  const viewport = window.visualViewport;
  const ending = new AbortController();
  const putBack = () => {
    // Whoever has zoomed in moves the page by hand.
    const isPushed = viewport!.scale < 1.01 && viewport!.offsetTop > 0;
    if (isPushed) document.documentElement.scrollIntoView({ block: "start" });
  };
  for (const change of ["scroll", "resize"])
    viewport?.addEventListener(change, putBack, { signal: ending.signal });
  field.addEventListener("blur", () => ending.abort(), { once: true });
}
