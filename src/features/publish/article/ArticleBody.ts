import Quill, { Delta, Module, type Range } from "quill/core";
import { endComposition } from "../../../platform/composition";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { ArticlePicture, type PictureLook } from "./ArticlePicture";
import {
  asText,
  type Insert,
  missingLines,
  PICTURE,
  picturesIn,
  sparingLines,
} from "./articleRules";
import { partsIn } from "./partsIn";

const { SILENT, USER } = Quill.sources;

const MODULES = {
  "formats/image": ArticlePicture,
  // Disables the editor's own input module, which would delete selected text before `ArticleBody` sees what
  // replaces it.
  "modules/input": Module,
};
Quill.register(MODULES, true);

const OPTIONS = {
  formats: [ArticlePicture.blotName],
  // Leaves the tab key to the browser, which moves the focus.
  modules: { keyboard: { bindings: { tab: null } } },
};

/** Delays the page's update after a keystroke, so that the typed character shows first. */
const TELL_AFTER_MS = 30;

/** The distance from a picture to the line below it, in characters: the picture itself and a line break. */
const BELOW = 2;

interface Keeper {
  /** Called shortly after changes. */
  readBody(): void;
  /** Returns the pasted parts that may enter the text. `others` is the number of pictures that stay in it. */
  admit(pasted: readonly Insert[], others: number): readonly Insert[];
}

/** An editor that keeps a line to write in above and below each picture. */
export class ArticleBody {
  readonly #quill: Quill;
  readonly #keeper: Keeper;
  /** The text, with one character for each picture. */
  #text = "";
  #place = 0;
  /** The places of removed pictures that can still be brought back. */
  readonly #gaps = new Set<Range>();
  #isGoingUp = false;
  #isTelling = false;

  constructor(place: HTMLElement, parts: readonly Insert[], keeper: Keeper) {
    this.#keeper = keeper;
    this.#quill = new Quill(place, OPTIONS);
    const quill = this.#quill;
    quill.setContents(new Delta([...parts]));
    // Once lines are added, the text has to be read again.
    if (this.#completeLines()) this.#completeLines();
    quill.history.clear();
    this.#leavePicturesUnmarked();
    this.#receivePasted();

    quill.on("text-change", (change) => this.#follow(change));
    quill.on("selection-change", (range: Range | null) => range && this.#keepOffPictures(range));
    const { root } = quill;
    root.role = "textbox";
    root.ariaMultiLine = "true";
    root.ariaLabel = "帖子内容";
    root.dataset.hint = "请输入帖子内容（支持图片和文字混排）";
    root.addEventListener("click", ({ target }) => this.#tapPicture(target as Element));
    root.addEventListener("keydown", ({ key }) => {
      this.#isGoingUp = key === "ArrowUp" || key === "ArrowLeft";
    });
    root.addEventListener("pointerdown", () => (this.#isGoingUp = false));
    root.addEventListener("beforeinput", (event) => this.#editAcrossLines(event), true);
    root.addEventListener("input", () => this.#tell());
  }

  get parts(): readonly Insert[] {
    return partsIn(this.#quill.root);
  }

  /**
   * Remembers the caret's position, where chosen pictures will be inserted. Without focus, that is the end of
   * the text.
   */
  async holdPlace(): Promise<void> {
    const quill = this.#quill;
    const isWriting = quill.hasFocus();
    if (isWriting) {
      // Ending the composition adds the unfinished word to the text, but only in the next microtask.
      endComposition();
      await Promise.resolve();
    }
    this.#place = (isWriting ? quill.getSelection()?.index : undefined) ?? this.#text.length - 1;
  }

  insertPictures(names: readonly string[]): void {
    this.#insert(asParts(names));
  }

  #insert(parts: readonly Insert[], replaced = 0): void {
    const change = new Delta()
      .retain(this.#place)
      .delete(replaced)
      .concat(new Delta([...parts]));
    this.#undoable(() => this.#quill.updateContents(change, USER));
    // Leaves the focus alone if the person has gone on to another field.
    if (document.activeElement?.matches("input, textarea")) return;
    this.#quill.setSelection(this.#place, 0, USER);
  }

  removePictures(names: readonly string[]): void {
    const change = new Delta();
    for (const { insert } of this.#quill.getContents().ops) {
      if (typeof insert === "string") change.retain(insert.length);
      else if (names.includes(insert?.image as string)) change.delete(1);
      else change.retain(1);
    }
    this.#undoable(() => this.#quill.updateContents(change, USER));
  }

  showPicture(name: string, look: PictureLook): void {
    const pictures = this.#quill.root.querySelectorAll<HTMLElement>(
      `[data-url="${CSS.escape(name)}"]`,
    );
    for (const picture of pictures) ArticlePicture.show(picture, look);
  }

  /**
   * Excludes a picture from a selection that starts at the picture's end and ends in the text below, as when
   * somebody selects a caption. The editor would include the picture.
   */
  #leavePicturesUnmarked(): void {
    const { selection } = this.#quill;
    const rangeOf = selection.normalizedToRange.bind(selection);
    selection.normalizedToRange = ({ start, end, native }) => {
      const picture = start.node.parentElement?.closest("[data-url]");
      const isBefore = start.node === picture?.firstChild && start.offset === 0;
      const isOnlyTouched = picture && !isBefore && !picture.contains(end.node);
      const begin = isOnlyTouched ? { node: picture.lastChild!, offset: 1 } : start;
      return rangeOf({ start: begin, end, native });
    };
  }

  /**
   * Pastes text without its formatting. Has pasted picture files uploaded, since the editor alone would embed
   * them as data.
   */
  #receivePasted(): void {
    const { clipboard, uploader } = this.#quill;
    clipboard.addMatcher("img", (image) =>
      new Delta().insert({ image: (image as HTMLImageElement).src }),
    );
    clipboard.onPaste = (range, { html = "", text = "" }) => {
      const parts = clipboard.convert({ html }).ops as Insert[];
      const isPlain = text && picturesIn(parts).length === 0;
      this.#paste(range, isPlain ? [{ insert: text.replaceAll("\u00a0", " ") }] : parts);
    };
    uploader.upload = (range, files) => {
      const pictures = [...files].filter(({ type }) => type.startsWith("image/"));
      this.#paste(range, asParts(pictures.map((file) => URL.createObjectURL(file))));
    };
  }

  #paste({ index, length }: Range, pasted: readonly Insert[]): void {
    const left = this.#text.slice(0, index) + this.#text.slice(index + length);
    const parts = this.#keeper.admit(pasted, left.split(PICTURE).length - 1);
    if (parts.length === 0) return;
    this.#place = index;
    this.#insert(parts, length);
  }

  #follow(change: Delta): void {
    this.#place = change.transformPosition(this.#place);
    for (const gap of this.#gaps) gap.index = change.transformPosition(gap.index);
    const before = this.#text;
    if (this.#completeLines() && this.#text === before)
      CustomSnackBar.showCenterToast("图片上下要各留一行");
    this.#tell();
    // Waits until the code that made this change has set the caret.
    queueMicrotask(() => {
      const caret = this.#quill.hasFocus() && this.#quill.getSelection();
      if (caret) this.#keepOffPictures(caret);
    });
  }

  #tell(): void {
    if (this.#isTelling) return;
    this.#isTelling = true;
    setTimeout(() => {
      this.#isTelling = false;
      this.#keeper.readBody();
    }, TELL_AFTER_MS);
  }

  /**
   * Leaves edits within a line to the browser. Edits across lines are made here, as the browser might put
   * text into a picture.
   */
  #editAcrossLines(event: InputEvent): void {
    const { selection } = this.#quill;
    const typed = typedBy(event);
    const [target] = event.getTargetRanges();
    const native = target && selection.normalizeNative(target);
    if (typed === undefined || !native) return;
    // An edit within one node crosses no line.
    if (native.start.node === native.end.node && !typed.includes("\n")) return;
    const range = selection.normalizedToRange(native);
    const former = this.#text.slice(range.index, range.index + range.length);
    if (!/[\n\uFFFC]/.test(typed + former)) return;

    // Starts a new undo step, so that undoing brings back the removed text but keeps what was typed earlier.
    if (former) this.#quill.history.cutoff();
    if (event.inputType === "insertCompositionText") return this.#composeOver(range);
    event.preventDefault();
    if (event.cancelable) this.#replace(range, typed);
    else this.#replaceAgain(range, typed);
  }

  /**
   * Replaces text for keyboards whose edits can't be cancelled: lets the keyboard's edit happen, undoes it,
   * and then makes the right one.
   */
  #replaceAgain(range: Range, typed: string): void {
    const quill = this.#quill;
    const before = quill.getContents();
    const restore = () => {
      quill.history.ignoreChange = true;
      quill.update(SILENT);
      quill.setContents(before, SILENT);
      quill.history.ignoreChange = false;
      this.#replace(range, typed);
    };
    quill.root.addEventListener("input", restore, { once: true });
  }

  #replace(range: Range, typed: string): void {
    const { index, length } = typed ? sparingLines(this.#text, range) : range;
    this.#quill.updateContents(new Delta().retain(index).insert(typed).delete(length), USER);
    this.#quill.setSelection(index + typed.length, 0, USER);
  }

  /** Deletes the text that a composed word replaces. The input method inserts the word. */
  #composeOver(range: Range): void {
    const { scroll } = this.#quill;
    // The editor collects changes while a word is being composed, but has to apply this one at once.
    scroll.batchEnd();
    const { index, length } = sparingLines(this.#text, range);
    // An empty deletion would join the word with the text typed before it into one undo step.
    if (length > 0) this.#quill.deleteText(index, length, USER);
    this.#quill.setSelection(index, 0, SILENT);
    scroll.batchStart();
  }

  /** Adds the missing lines around pictures. Returns whether any was missing. */
  #completeLines(): boolean {
    const quill = this.#quill;
    this.#text = asText(quill.getContents().ops as Insert[]);
    const change = missingLines(this.#text);
    if (change.length === 0) return false;
    const { lastRecorded } = quill.history;
    // Joins this change with the one before it, so that a single undo reverts both.
    quill.history.lastRecorded = Infinity;
    quill.updateContents(new Delta(change), USER);
    quill.history.lastRecorded = lastRecorded;
    return true;
  }

  #keepOffPictures({ index, length }: Range): void {
    if (this.#quill.composition.isComposing) return;
    // Starts a new undo step, so that undoing an edit of the selection keeps what was typed earlier.
    if (length > 0) return this.#quill.history.cutoff();
    const picture = [index, index - 1].find((place) => this.#text[place] === PICTURE);
    if (picture === undefined) return;
    this.#quill.setSelection(this.#isGoingUp ? picture - 1 : picture + BELOW, 0, USER);
  }

  #tapPicture(target: Element): void {
    const picture = target.closest<HTMLElement>("[data-url]");
    const blot = picture && this.#quill.scroll.find(picture);
    if (!blot) return;
    const index = this.#quill.getIndex(blot);
    if (target.closest("button")) void this.#removePicture(index, picture.dataset.url!);
    else this.#quill.setSelection(index + BELOW, 0, USER);
  }

  async #removePicture(index: number, name: string): Promise<void> {
    this.#undoable(() => this.#quill.deleteText(index, 1, USER));
    const gap = { index, length: 0 };
    this.#gaps.add(gap);
    const isWanted = await CustomSnackBar.offerUndo("已移除图片");
    this.#gaps.delete(gap);
    if (isWanted) this.#paste(gap, asParts([name]));
  }

  /** Makes `change` an undo step of its own. */
  #undoable(change: () => void): void {
    this.#quill.history.cutoff();
    change();
    this.#quill.history.cutoff();
  }
}

const asParts = (pictures: readonly string[]): Insert[] =>
  pictures.map((image) => ({ insert: { image } }));

/**
 * Returns the text that an input event types: empty for a deletion, undefined for other events, such as
 * pasting.
 */
function typedBy({ inputType, data, dataTransfer }: InputEvent): string | undefined {
  if (inputType.startsWith("delete")) return "";
  if (inputType === "insertParagraph" || inputType === "insertLineBreak") return "\n";
  if (!/^insert(Text|ReplacementText|CompositionText)$/.test(inputType)) return undefined;
  return data ?? dataTransfer?.getData("text/plain");
}
