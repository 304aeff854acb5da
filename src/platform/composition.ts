/** The field in which an input method is composing a word, which is underlined until it is chosen. */
let field: HTMLElement | undefined;

const page = globalThis.window;
page?.addEventListener("compositionstart", ({ target }) => (field = target as HTMLElement), true);
page?.addEventListener("compositionend", () => (field = undefined), true);

/** Ends the composition before the field is changed. The word stays as it is, and the keyboard open. */
export function endComposition(): void {
  const former = field;
  former?.blur();
  former?.focus({ preventScroll: true });
}

/** The `keyCode` of keys that an input method has handled itself. */
const USED = 229;

/** Whether a key sends the text. Enter may also end a composition, which Safari tells only by `keyCode`. */
export function isSendKey({ key, shiftKey, isComposing, keyCode }: KeyboardEvent): boolean {
  return key === "Enter" && !shiftKey && !isComposing && keyCode !== USED;
}
