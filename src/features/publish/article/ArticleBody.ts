import Quill, { Delta, Module, type Range } from "quill/core";
import { now } from "../../../kernel/clock";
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
  // Switches off the editor's own module, which would delete a selection before the article sees what is
  // written over it.
  "modules/input": Module,
};
Quill.register(MODULES, true);

const OPTIONS = {
  formats: [ArticlePicture.blotName],
  // The tab key leads on to the next field.
  modules: { keyboard: { bindings: { tab: null } } },
};

/** What is typed shows first; the rest of the page follows. */
const TELL_AFTER_MS = 30;

/** From a picture to the line below it. */
const BELOW = 2;

/** Keeps what is written here. */
interface Keeper {
  /** Called after each change, a moment late. */
  readBody(): void;
  /** Gives what of it may come into the text, beside so many other pictures. */
  admit(pasted: readonly Insert[], others: number): readonly Insert[];
}

/** Where the words and pictures of an article are written. It keeps the lines that pictures need. */
export class ArticleBody {
  readonly #quill: Quill;
  readonly #keeper: Keeper;
  /** With one sign for each picture. */
  #text = "";
  /** Where pictures go that are still being chosen. */
  #place = 0;
  /** Where those that were removed may come back. */
  readonly #gaps = new Set<Range>();
  #isGoingUp = false;
  #isTelling = false;

  constructor(place: HTMLElement, parts: readonly Insert[], keeper: Keeper) {
    this.#keeper = keeper;
    this.#quill = new Quill(place, OPTIONS);
    const quill = this.#quill;
    quill.setContents(new Delta([...parts]));
    this.#completeLines();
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

  /** All that stands there now, a word that is still being composed included. */
  get parts(): readonly Insert[] {
    return partsIn(this.#quill.root);
  }

  /** Keeps the caret's place for pictures; while nobody writes, the end. */
  async holdPlace(): Promise<void> {
    const quill = this.#quill;
    const isWriting = quill.hasFocus();
    if (isWriting) {
      // The editor takes an unfinished word over a moment later.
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
    // Whoever has gone on to another field stays there.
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
   * Whoever marks a caption from a little above begins at the edge of its picture. The editor would take the
   * picture for marked, too.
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

  /** Words come without their looks. The editor by itself would put pictures into the text as data. */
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
    // Whoever made the change sets the caret next.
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
   * Within a line the browser edits by itself. Across lines it would push words into a picture, and misplace
   * the caret.
   */
  #editAcrossLines(event: InputEvent): void {
    const { selection } = this.#quill;
    const typed = typedBy(event);
    const [target] = event.getTargetRanges();
    const native = target && selection.normalizeNative(target);
    if (typed === undefined || !native) return;
    // A change within one node crosses no line. That is settled first, since `#text` may still lack a word
    // that is being composed.
    if (native.start.node === native.end.node && !typed.includes("\n")) return;
    const range = selection.normalizedToRange(native);
    const former = this.#text.slice(range.index, range.index + range.length);
    if (!/[\n\uFFFC]/.test(typed + former)) return;

    // Undoing this brings the selected words back, and leaves what was typed before. `#keepOffPictures` sees
    // to that, too, but may not have heard of the selection yet.
    if (former) this.#quill.history.cutoff();
    if (event.inputType === "insertCompositionText") return this.#composeOver(range);
    event.preventDefault();
    if (event.cancelable) this.#replace(range, typed);
    else this.#replaceAgain(range, typed);
  }

  /** Some keyboards can't be stopped: what they do is taken back. */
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

  /** Deletes the text that a composed word replaces. The input method puts in the word itself. */
  #composeOver(range: Range): void {
    const { scroll } = this.#quill;
    // While a word is being composed, the editor only gathers changes. This one it has to follow at once.
    scroll.batchEnd();
    const { index, length } = sparingLines(this.#text, range);
    // A change of nothing would have one undo take back the word and what was typed before it.
    if (length > 0) this.#quill.deleteText(index, length, USER);
    this.#quill.setSelection(index, 0, SILENT);
    scroll.batchStart();
  }

  /** Tells whether any were missing. */
  #completeLines(): boolean {
    const quill = this.#quill;
    this.#text = asText(quill.getContents().ops as Insert[]);
    const change = missingLines(this.#text);
    if (change.length === 0) return false;
    // Joins this with the change that took the lines away, so that both are undone in one step.
    quill.history.lastRecorded = now();
    quill.updateContents(new Delta(change), USER);
    return true;
  }

  /** Beside a picture there is nothing to write. */
  #keepOffPictures({ index, length }: Range): void {
    if (this.#quill.composition.isComposing) return;
    // What becomes of a selection is undone without what was typed before it.
    if (length > 0) return this.#quill.history.cutoff();
    const picture = [index, index - 1].find((place) => this.#text[place] === PICTURE);
    if (picture === undefined) return;
    this.#quill.setSelection(this.#isGoingUp ? picture - 1 : picture + BELOW, 0, USER);
  }

  /** Its button removes it. Anywhere else a tap leads to the line below. */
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

  /** By itself, without what was typed just before and after. */
  #undoable(change: () => void): void {
    this.#quill.history.cutoff();
    change();
    this.#quill.history.cutoff();
  }
}

const asParts = (pictures: readonly string[]): Insert[] =>
  pictures.map((image) => ({ insert: { image } }));

/** What comes in the place of what the event takes away, if it is an edit at all. */
function typedBy({ inputType, data, dataTransfer }: InputEvent): string | undefined {
  if (inputType.startsWith("delete")) return "";
  if (inputType === "insertParagraph" || inputType === "insertLineBreak") return "\n";
  if (!/^insert(Text|ReplacementText|CompositionText)$/.test(inputType)) return undefined;
  return data ?? dataTransfer?.getData("text/plain");
}
