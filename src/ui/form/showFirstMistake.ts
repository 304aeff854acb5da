/** Leads whoever sent a form to the first field in it that is wrong, once the page shows which are. */
export function showFirstMistake(form: Element): void {
  requestAnimationFrame(() => {
    const field = form.querySelector<HTMLElement>('[aria-invalid="true"]');
    field?.focus({ preventScroll: true });
    field?.scrollIntoView({ behavior: "smooth", block: "center" });
  });
}
