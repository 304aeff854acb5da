/** The field in which the person is composing a word, as on a Chinese keyboard. */
let field: HTMLElement | undefined;

const page = globalThis.window;
page?.addEventListener("compositionstart", ({ target }) => (field = target as HTMLElement), true);
page?.addEventListener("compositionend", () => (field = undefined), true);

/** Accepts the composed word, and keeps the keyboard open. Call this before changing the field's text. */
export function endComposition(): void {
  const former = field;
  former?.blur();
  former?.focus({ preventScroll: true });
}

/** The `keyCode` of keys that an input method has handled itself. */
const USED = 229;

/** Whether a key sends the text. An Enter that only finishes a composed word doesn't. */
export function isSendKey({ key, shiftKey, isComposing, keyCode }: KeyboardEvent): boolean {
  return key === "Enter" && !shiftKey && !isComposing && keyCode !== USED;
}
