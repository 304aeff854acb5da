/**
 * Keeps the page in place until the field loses the focus. Browsers push the whole page up to show a field
 * above the keyboard, but the app moves this field up itself.
 */
export function keepPageStill(field: HTMLElement): void {
  const viewport = window.visualViewport;
  const ending = new AbortController();
  const putBack = () => {
    // A person who has zoomed in moves the page by hand, which must stay possible.
    const isPushed = viewport!.scale < 1.01 && viewport!.offsetTop > 0;
    if (isPushed) document.documentElement.scrollIntoView({ block: "start" });
  };
  for (const change of ["scroll", "resize"])
    viewport?.addEventListener(change, putBack, { signal: ending.signal });
  field.addEventListener("blur", () => ending.abort(), { once: true });
}
