const MISTAKES = '[aria-invalid="true"], [aria-required="true"]:placeholder-shown';

/** Leads whoever sent a form to the first field in it that is wrong or missing, once the page shows which are. */
export function showFirstMistake(form: Element): void {
  requestAnimationFrame(() => {
    const field = form.querySelector<HTMLElement>(MISTAKES);
    field?.focus({ preventScroll: true });
    field?.scrollIntoView({ behavior: "smooth", block: "center" });
  });
}
