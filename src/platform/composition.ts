/** Where a keyboard puts a word together, underlined until it is chosen. */
let field: HTMLElement | undefined;

const page = globalThis.window;
page?.addEventListener("compositionstart", ({ target }) => (field = target as HTMLElement), true);
page?.addEventListener("compositionend", () => (field = undefined), true);

/** Leaves the word as it stands, and the keyboard where it is. Whatever changes the field by itself does this first. */
export function endComposition(): void {
  const former = field;
  former?.blur();
  former?.focus({ preventScroll: true });
}

/** Of keys that an input method has used itself. */
const USED = 229;

/** Whether a key sends what was written. The same key ends the choice of a word, which Safari tells only by its code. */
export function isSendKey({ key, shiftKey, isComposing, keyCode }: KeyboardEvent): boolean {
  return key === "Enter" && !shiftKey && !isComposing && keyCode !== USED;
}
