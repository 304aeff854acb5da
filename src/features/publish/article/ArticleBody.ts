import Quill, { Delta, type Range } from "quill/core";
import Clipboard from "quill/modules/clipboard";
import { ArticlePicture } from "./ArticlePicture";
import { asText, type Insert, missingLines, PICTURE, takesNeededLine } from "./articleRules";

const { SILENT, USER } = Quill.sources;

/** Text from elsewhere comes without its looks and pictures. */
class PlainClipboard extends Clipboard {
  override convert({ text = "" }: { text?: string }) {
    return new Delta().insert(text.replaceAll("\u00a0", " "));
  }
}

Quill.register({ "formats/image": ArticlePicture, "modules/clipboard": PlainClipboard }, true);

const OPTIONS = {
  formats: [ArticlePicture.blotName],
  // The tab key leads on to the next field.
  modules: { keyboard: { bindings: { tab: null } }, uploader: { mimetypes: [] } },
};

/** What is typed shows first; the rest of the page follows. */
const TELL_AFTER_MS = 30;

/** From a picture to the line below it. */
const BELOW = 2;

/** Where the words and pictures of an article are written. It keeps the lines that pictures need. */
export class ArticleBody {
  parts: readonly Insert[] = [];
  /** The same with one sign for each picture. */
  text = "";
  readonly #quill: Quill;
  readonly #onChange: () => void;
  /** The caret's place before the current change. */
  #caret: Range = { index: 0, length: 0 };
  #isGoingUp = false;
  #isRefused = false;
  #isTelling = false;

  constructor(place: HTMLElement, parts: readonly Insert[], onChange: () => void) {
    this.#onChange = onChange;
    this.#quill = new Quill(place, OPTIONS);
    const quill = this.#quill;
    quill.setContents(new Delta([...parts]));
    this.#completeLines();
    quill.history.clear();

    quill.on("text-change", (change, before, source) => this.#check(change, before, source));
    quill.on("selection-change", (range: Range | null) => range && this.#keepOffPictures(range));
    const { root } = quill;
    root.role = "textbox";
    root.ariaMultiLine = "true";
    root.ariaLabel = "帖子内容";
    root.dataset.hint = "请输入帖子内容（支持图片和文字混排）";
    root.addEventListener("click", ({ target }) => this.#removePicture(target as Element));
    root.addEventListener("keydown", ({ key }) => {
      this.#isGoingUp = key === "ArrowUp" || key === "ArrowLeft";
    });
    // Ahead of the editor, which takes a selection away first and puts the words in second.
    root.addEventListener("beforeinput", (event) => this.#guardLines(event), true);
    root.addEventListener("compositionstart", () => this.#guardSelection(), true);
    root.addEventListener("pointerdown", () => (this.#isGoingUp = false));
  }

  /** Where new pictures would go: to the caret or, while nobody writes, to the end. */
  get place(): number {
    const caret = this.#quill.hasFocus() ? this.#quill.getSelection() : undefined;
    return caret?.index ?? this.text.length - 1;
  }

  insertPictures(urls: readonly string[], at: number): void {
    const place = Math.min(at, this.text.length - 1);
    const former = this.text.slice(0, place).split(PICTURE).length - 1;
    const change = urls.reduce((all, image) => all.insert({ image }), new Delta().retain(place));
    this.#undoable(() => this.#quill.updateContents(change, USER));

    const upToLast = this.text.split(PICTURE, former + urls.length);
    // Until the pictures are there, the editor lets nobody in, not even the caret.
    requestAnimationFrame(() => {
      this.#quill.setSelection(upToLast.join(PICTURE).length + BELOW, 0, USER);
      this.#quill.scrollSelectionIntoView();
    });
  }

  #check(change: Delta, before: Delta, source: string): void {
    const quill = this.#quill;
    // Undo and redo only bring back states that were checked before.
    const isNew = source === USER && !quill.history.ignoreChange;
    const isRefused = this.#isRefused || takesNeededLine(this.text, change.ops);
    this.#isRefused = false;
    if (isNew && isRefused) {
      quill.updateContents(change.invert(before), SILENT);
      // The editor has a place of its own in mind, and goes there first.
      return queueMicrotask(() => quill.setSelection(this.#caret, USER));
    }
    this.#caret = { index: change.transformPosition(this.#caret.index), length: 0 };
    this.#completeLines();
    if (this.#isTelling) return;
    this.#isTelling = true;
    setTimeout(() => {
      this.#isTelling = false;
      this.#onChange();
    }, TELL_AFTER_MS);
  }

  /** Keyboards on the screen delete by themselves, and would push the words of a line into the picture above. */
  #guardLines(event: InputEvent): void {
    if (event.inputType === "insertCompositionText") return;
    this.#isRefused = false;
    if (event.inputType === "insertText") return this.#putIn(event);
    const [target] = event.getTargetRanges();
    if (!target || !event.inputType.startsWith("delete")) return;
    const { selection } = this.#quill;
    const native = selection.normalizeNative(target);
    if (!native) return;
    const { index, length } = selection.normalizedToRange(native);
    if (!takesNeededLine(this.text, [{ retain: index }, { delete: length }])) return;
    event.preventDefault();
    // Some keyboards' deletions can't be prevented: `#check` takes those back.
    this.#isRefused = !event.cancelable;
  }

  /**
   * What replaces a selection goes in at once, to be refused as a whole. So do several lines, after which
   * browsers misplace the caret.
   */
  #putIn(event: InputEvent): void {
    const { data } = event;
    const range = this.#quill.getSelection();
    if (!data || !range || event.isComposing) return;
    const { index, length } = range;
    if (length === 0 && !data.includes("\n")) return;
    event.preventDefault();
    this.#quill.updateContents(new Delta().retain(index).insert(data).delete(length), USER);
    this.#quill.setSelection(index + data.length, 0, SILENT);
  }

  /** Nothing stops an input method, which would push words into a picture: it writes above, in vain. */
  #guardSelection(): void {
    const { index, length } = this.#caret;
    if (!takesNeededLine(this.text, [{ retain: index }, { delete: length }])) return;
    this.#isRefused = true;
    this.#quill.setSelection(index, 0, SILENT);
  }

  #completeLines(): void {
    this.parts = this.#quill.getContents().ops as Insert[];
    this.text = asText(this.parts);
    const change = missingLines(this.text);
    if (change.length === 0) return;
    this.#quill.updateContents(new Delta(change), USER);
    this.#completeLines();
  }

  /** Beside a picture there is nothing to write. */
  #keepOffPictures(range: Range): void {
    this.#caret = range;
    const { index, length } = range;
    const picture = [index, index - 1].find((place) => this.text[place] === PICTURE);
    if (picture === undefined || length > 0) return;
    this.#quill.setSelection(this.#isGoingUp ? picture - 1 : picture + BELOW, 0, USER);
  }

  #removePicture(target: Element): void {
    if (!target.closest("button")) return;
    const picture = this.#quill.scroll.find(target, true);
    if (!picture) return;
    this.#undoable(() => this.#quill.deleteText(this.#quill.getIndex(picture), 1, USER));
  }

  /** By itself, without what was typed just before and after. */
  #undoable(change: () => void): void {
    this.#quill.history.cutoff();
    change();
    this.#quill.history.cutoff();
  }
}
