/** A tap that is still going on causes nothing any more: what it was meant for has just become something else. */
export function ignoreTap(): void {
  const ending = new AbortController();
  const options = { capture: true, signal: ending.signal };
  for (const next of ["pointerdown", "keydown"])
    addEventListener(next, () => ending.abort(), options);
  addEventListener(
    "click",
    (event) => {
      event.preventDefault();
      event.stopPropagation();
      ending.abort();
    },
    options,
  );
}
