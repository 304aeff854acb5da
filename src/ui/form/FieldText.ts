import { flushSync } from "react-dom";
import { tapGuard } from "../../kernel/TapGuard";
import { endComposition } from "../../platform/composition";
import { AT_TOP, CustomSnackBar } from "../CustomSnackBar";
import { countCharacters } from "../format/countCharacters";
import { firstCharacters } from "../format/firstCharacters";
import { changeBetween, placeIn, type TextChange } from "./textChange";

export type TextElement = HTMLInputElement | HTMLTextAreaElement;

export interface TextRules {
  /** What the rest of the app has. */
  readonly value: string;
  /** Hears of each letter, also of those of a word that isn't chosen yet: a button may need them. */
  readonly onText: (text: string) => void;
  /** As many characters as a reader would count. No more come in. */
  readonly limit?: number | undefined;
  readonly isOneLine?: boolean | undefined;
  /** Says why a text can't stand there. Then the former one stays. */
  readonly refusal?: ((text: string, former: string) => string | undefined) | undefined;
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
  /** As it stood before the word that is being written. */
  #former = "";
  /** That word as the app last heard of it, and the whole text then. */
  #word: TextChange = { at: 0, gone: "", come: "" };
  #told = "";
  /** The text that the app has, and one from elsewhere that waits until the word is done. */
  #known = "";
  #news: string | undefined;
  #isComposing = false;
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
    on("compositionstart", () => (this.#isComposing = true));
    on("compositionend", () => {
      this.#isComposing = false;
      this.#follow({ isNew: true });
    });
  }

  end(): void {
    this.#end.abort();
  }

  /** To be called when any of them may have changed. */
  update(rules: TextRules): void {
    this.#rules = rules;
    if (rules.value !== this.#known) this.#take(rules.value);
  }

  #take(text: string): void {
    this.#known = text;
    if (this.#isComposing && text) {
      this.#news = text;
      return;
    }
    // An empty text means that the former one was sent or given up, and the unfinished word with it.
    if (this.#isComposing) this.#correct(endComposition);
    this.#show(text);
  }

  #follow({ isNew }: { isNew: boolean }): void {
    const { waitsForWords, onText } = this.#rules;
    if (this.#isCorrecting || (this.#isComposing && waitsForWords)) return;
    if (!this.#isComposing && isNew) this.#fit();

    const { value } = this.#field;
    if (value !== this.#told) {
      const word = this.#changeSince(this.#former);
      if (this.#news !== undefined) this.#news = this.#withWord(word.come, this.#news);
      this.#word = word;
      this.#told = value;
      const text = (this.#known = this.#news ?? value);
      // The app answers at once, be it that it wants another text there.
      flushSync(() => onText(text));
    }
    if (this.#isComposing) return;
    this.#former = value;
    if (this.#news !== undefined || this.#rules.value !== this.#known)
      this.#take(this.#rules.value);
  }

  #changeSince(former: string): TextChange {
    const { value, selectionEnd } = this.#field;
    return changeBetween(former, value, selectionEnd ?? undefined);
  }

  /** Puts the word as it is now in the place of the letters that came with the news. */
  #withWord(letters: string, news: string): string {
    const { at, come } = this.#word;
    const place = placeIn(news, this.#told, at);
    const end = news.startsWith(come, place) ? place + come.length : place;
    return news.slice(0, place) + letters + news.slice(end);
  }

  /** Corrects what is typed or pasted before the field shows it, as far as browsers ask. */
  #keepOut(event: InputEvent): void {
    const { value, selectionStart, selectionEnd, tagName } = this.#field;
    if (this.#isComposing || this.#isCorrecting || selectionStart === null) return;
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
    const typed = this.#changeSince(this.#former);
    const fitting = this.#fittingOf(typed);
    if (fitting === typed.come) return;
    this.#refused.add(this.#field.value);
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

  /** What may stand there of a text that comes into the former one. */
  #fittingOf({ at, gone, come }: TextChange): string {
    const { isOneLine, limit = Infinity, refusal } = this.#rules;
    if (!come) return come;
    const former = this.#former;
    const [before, after] = [former.slice(0, at), former.slice(at + gone.length)];
    const plain = isOneLine ? come.replace(/[\r\n]/g, "") : come;
    const reason = refusal?.(before + plain + after, former);
    if (reason) CustomSnackBar.showCenterToast(reason, AT_TOP);
    if (reason) return gone;
    if (before.length + plain.length + after.length <= limit) return plain;

    // One from elsewhere may be longer.
    const room = Math.max(limit, countCharacters(former)) - countCharacters(before + after);
    const fitting = firstCharacters(plain, room);
    if (fitting !== plain) CustomSnackBar.showCenterToast(`最多${limit}个字`, AT_TOP);
    return fitting;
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
    this.#news = undefined;
    this.#former = this.#told = this.#field.value;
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
