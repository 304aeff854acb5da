const MISTAKES = '[aria-invalid="true"], [aria-required="true"]:placeholder-shown';

/**
 * Scrolls to the first field that is wrong or missing, and focuses it. Waits a frame until the page has
 * marked those fields.
 */
export function showFirstMistake(form: Element): void {
  requestAnimationFrame(() => {
    const field = form.querySelector<HTMLElement>(MISTAKES);
    field?.focus({ preventScroll: true });
    field?.scrollIntoView({ behavior: "smooth", block: "center" });
  });
}
