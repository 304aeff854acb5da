const MISTAKES = '[aria-invalid="true"], [aria-required="true"]:placeholder-shown';

/**
 * Goes to the first field that is wrong, or required and empty. Waits a frame, until the page has marked it.
 */
export function showFirstMistake(form: Element): void {
  requestAnimationFrame(() => {
    const field = form.querySelector<HTMLElement>(MISTAKES);
    field?.focus({ preventScroll: true });
    field?.scrollIntoView({ behavior: "smooth", block: "center" });
  });
}
