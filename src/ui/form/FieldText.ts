import { flushSync } from "react-dom";
import { tapGuard } from "../../kernel/TapGuard";
import { endComposition } from "../../platform/composition";
import { AT_TOP, CustomSnackBar } from "../CustomSnackBar";
import { fitText, type TextLimits } from "./fitText";
import { changeBetween, placeIn, type TextChange } from "./textChange";
import { EMPTY, nextState, type TextEvent } from "./TextState";

export type TextElement = HTMLInputElement | HTMLTextAreaElement;

export interface TextRules extends TextLimits {
  /** What the rest of the app has. */
  readonly value: string;
  /** Hears of each letter, also of those of a word that isn't chosen yet: a button may need them. */
  readonly onText: (text: string) => void;
  /** For searches: half a word finds nothing. */
  readonly waitsForWords?: boolean | undefined;
}

/**
 * What stands in a field, between whoever writes there and the rest of the app. A word that a keyboard is
 * putting together is left alone until it is done: only then limits count, and news from elsewhere show.
 * All corrections are made as a person would, so that the browser's undo knows them.
 */
export class FieldText {
  readonly #field: TextElement;
  #rules: TextRules = { value: "", onText: () => {} };
  #state = EMPTY;
  #isCorrecting = false;
  /** Texts that stood there only until they were corrected. */
  readonly #refused = new Set<string>();
  readonly #end = new AbortController();

  constructor(field: TextElement) {
    this.#field = field;
    const { signal } = this.#end;
    const on = (type: string, listener: (event: InputEvent) => void) =>
      field.addEventListener(type, listener as EventListener, { signal });
    on("beforeinput", (event) => this.#keepOut(event));
    on("input", ({ inputType }) => {
      const step = { historyUndo: "undo", historyRedo: "redo" }[inputType];
      if (step) this.#passRefused(step);
      // What was undone had stood there before.
      this.#follow({ isNew: !step });
    });
    on("compositionstart", () => this.#note({ type: "word begun" }));
    on("compositionend", () => {
      this.#note({ type: "word done" });
      this.#follow({ isNew: true });
    });
  }

  end(): void {
    this.#end.abort();
  }

  /** To be called when any of them may have changed. */
  update(rules: TextRules): void {
    this.#rules = rules;
    if (rules.value !== this.#state.known) this.#take(rules.value);
  }

  #note(event: TextEvent): void {
    this.#state = nextState(this.#state, event);
  }

  #take(text: string): void {
    this.#note({ type: "wanted", text });
    if (this.#state.isWaiting) return;
    if (this.#state.isComposing) this.#correct(endComposition);
    this.#show(text);
  }

  #follow({ isNew }: { isNew: boolean }): void {
    const { waitsForWords, onText } = this.#rules;
    const { isComposing, told } = this.#state;
    if (this.#isCorrecting || (isComposing && waitsForWords)) return;
    if (!isComposing && isNew) this.#fit();

    const { value: text, selectionEnd } = this.#field;
    this.#note({ type: "written", text, caret: selectionEnd ?? undefined });
    // The app answers at once, be it that it wants another text there.
    if (text !== told) flushSync(() => onText(this.#state.known));
    if (this.#state.isComposing) return;
    if (this.#state.isWaiting || this.#rules.value !== this.#state.known)
      this.#take(this.#rules.value);
  }

  /** Corrects what is typed or pasted before the field shows it, as far as browsers ask. */
  #keepOut(event: InputEvent): void {
    const { value, selectionStart, selectionEnd, tagName } = this.#field;
    if (this.#state.isComposing || this.#isCorrecting || selectionStart === null) return;
    const isBreak = event.inputType === "insertLineBreak" && tagName === "TEXTAREA";
    const isTyped = ["insertText", "insertFromPaste"].includes(event.inputType);
    const come = isBreak ? "\n" : (isTyped && event.data) || "";
    const gone = value.slice(selectionStart, selectionEnd!);
    const fitting = this.#fittingOf({ at: selectionStart, gone, come });
    if (fitting === come) return;
    event.preventDefault();
    // A key for a new line takes no selection away where there is just one.
    if (fitting === gone || (isBreak && !fitting)) return;
    this.#replace({ at: selectionStart, gone, come: fitting });
    this.#follow({ isNew: false });
  }

  /**
   * Corrects afterwards what no browser asks about, which is mostly whole words that a keyboard has put
   * together.
   */
  #fit(): void {
    const { value, selectionEnd } = this.#field;
    const typed = changeBetween(this.#state.former, value, selectionEnd ?? undefined);
    const fitting = this.#fittingOf(typed);
    if (fitting === typed.come) return;
    this.#refused.add(value);
    this.#replace({ at: typed.at, gone: typed.come, come: fitting });
    // Whoever ended the word by a tap on a button hasn't seen yet what is left of it.
    tapGuard.drop();
  }

  /**
   * Goes on undoing or redoing until no text shows that was corrected at once: a word and its correction are
   * two steps to the browser, and one to people.
   */
  #passRefused(step: string): void {
    this.#correct(() => {
      while (this.#refused.has(this.#field.value) && document.execCommand(step));
    });
  }

  #fittingOf(typed: TextChange): string {
    const { come, problem } = fitText(this.#state.former, typed, this.#rules);
    if (problem) CustomSnackBar.showCenterToast(problem, AT_TOP);
    return come;
  }

  #show(text: string): void {
    const { selectionStart, selectionEnd, value, defaultValue } = this.#field;
    const change = changeBetween(value, text);
    if (change.gone || change.come) {
      this.#replace(change);
      // Whoever was in an empty field goes on behind what has come.
      if (value && document.activeElement === this.#field && selectionStart !== null)
        this.#field.setSelectionRange(
          placeIn(text, value, selectionStart),
          placeIn(text, value, selectionEnd!),
        );
    }
    this.#note({ type: "shown", text: this.#field.value });
    // By this the page knows what nobody has typed there.
    if (value === defaultValue || !text) this.#field.defaultValue = text;
  }

  #replace({ at, gone, come }: TextChange): void {
    const field = this.#field;
    const isDone = () => {
      if (document.activeElement !== field || field.selectionStart === null) return false;
      field.setSelectionRange(at, at + gone.length);
      return document.execCommand(come ? "insertText" : "delete", false, come);
    };
    this.#correct(() => {
      if (!isDone())
        field.value = field.value.slice(0, at) + come + field.value.slice(at + gone.length);
    });
  }

  #correct(change: () => void): void {
    this.#isCorrecting = true;
    change();
    this.#isCorrecting = false;
  }
}
