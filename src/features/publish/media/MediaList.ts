/*
 * Keeps the ordered media of one post and lets the author choose, replace, remove and move them.
 * begin() must come first, as it supplies the scope and starts the items already there. Chosen
 * media pass from ask() through add() to send(), which shows them at once and takes them out again
 * if their file can't be stored. A replaced or removed item is ended only when it can no longer
 * come back.
 */
import { makeAutoObservable, observableRef } from "mobx";
import { messageOf } from "../../../api/ApiError";
import type { Scope } from "../../../kernel/Scope";
import { pickMediaForPublish } from "../../../posts/publish/pickMedia";
import { MOST_PICTURES, type PublishItem } from "../../../posts/publish/PublishRequest";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { type Chosen, chosenFiles, choosePictures, chooseVideo } from "../chooseMedia";
import { MediaItem } from "./MediaItem";

type Mode = "post" | "video";

interface Options {
  mode?: Mode | undefined;
  isLocked?: boolean;
  onChange?: () => void;
  onGenerated?: () => void;
}

export class MediaList {
  items: readonly MediaItem[];
  readonly isLocked: boolean;
  readonly #mode: Mode | undefined;
  readonly #onChange: () => void;
  readonly #onGenerated: () => void;
  #scope: Scope | undefined;

  constructor(items: readonly MediaItem[] = [], options: Options = {}) {
    this.items = items;
    this.isLocked = options.isLocked ?? false;
    this.#mode = options.mode;
    this.#onChange = options.onChange ?? (() => {});
    this.#onGenerated = options.onGenerated ?? (() => {});
    makeAutoObservable(this, { items: observableRef });
  }

  begin(scope: Scope): void {
    this.#scope = scope;
    this.#onChange();
    for (const item of this.items) void this.send(item);
    // Reads `items` when the scope ends, so that items added after begin() are ended too.
    scope.add(() => this.items.forEach((item) => item.end()));
  }

  /** The items as plain data, without those whose file isn't stored yet. */
  get plain(): PublishItem[] {
    return this.items.map(({ plain }) => plain).filter(({ path, url }) => path ?? url);
  }

  get isEmpty(): boolean {
    return this.items.length === 0;
  }

  get hasGenerated(): boolean {
    return this.items.some(({ plain }) => plain.isGenerated);
  }

  get hasVideo(): boolean {
    return this.items.some((item) => item.isVideo);
  }

  get isPreparing(): boolean {
    return this.items.some(({ work }) => work === "preparing");
  }

  get isMixed(): boolean {
    return this.hasVideo && this.items.length > 1;
  }

  get mode(): Mode | undefined {
    // A mode given in the options wins. Otherwise the content decides, and an empty list leaves
    // the mode open.
    if (this.#mode || this.isEmpty) return this.#mode;
    return this.hasVideo ? "video" : "post";
  }

  get room(): number {
    // May be zero or less: a lone video gives 1 - 1 = 0, and a video mixed with two pictures gives
    // 1 - 3 = -2.
    return (this.mode === "video" ? 1 : MOST_PICTURES) - this.items.length;
  }

  async choose(replaced?: MediaItem): Promise<void> {
    const chosen = await this.ask(replaced ? 1 : this.room);
    // The editor may have closed while the picker was open.
    if (!this.#scope?.ended) this.add(chosen, replaced);
  }

  /**
   * Removes an item, but offers to undo that: the phone may have no other copy of a photo taken for this
   * post.
   */
  async remove(item: MediaItem): Promise<void> {
    // Must be read before the item leaves the list, as an undo puts it back at this index.
    const index = this.items.indexOf(item);
    this.show(this.items.filter((other) => other !== item));
    const isWanted = await CustomSnackBar.offerUndo(`已移除${item.isVideo ? "视频" : "图片"}`);
    if (isWanted) this.show(this.items.toSpliced(index, 0, item));
    else item.end();
  }

  /** The first picture is the post's cover. */
  move(item: MediaItem, index: number): void {
    const others = this.items.filter((other) => other !== item);
    // The index counts places without the moved item: in `abc`, moving `a` to 1 gives `bac`. An
    // index of -1 or past the end changes nothing, which useSorting relies on.
    if (index >= 0 && index <= others.length) this.items = others.toSpliced(index, 0, item);
  }

  async prepared(): Promise<void> {
    // A file that fails must not cut the wait short for the others; send() handles the failure
    // itself.
    await Promise.allSettled(this.items.map((item) => item.prepared));
  }

  private async ask(room: number): Promise<readonly Chosen[]> {
    if (this.mode === "video") return chooseVideo();
    if (this.mode === "post") return choosePictures(room);
    // With no mode yet, one pick may bring both pictures and videos, so the list can become mixed
    // here.
    const { images = [], videos = [] } = (await pickMediaForPublish(room)) ?? {};
    return [...chosenFiles("image", images), ...chosenFiles("video", videos)];
  }

  private add(chosen: readonly Chosen[], replaced?: MediaItem): void {
    const items = chosen.map(MediaItem.of);
    if (items.length === 0) return;
    // Ends the offer to undo a removal, since there may be no room left for the removed item.
    CustomSnackBar.dismissActionBar();
    const at = replaced ? this.items.indexOf(replaced) : -1;
    // If `replaced` has left the list while the picker was open, the new items go to the end.
    this.show(at < 0 ? [...this.items, ...items] : this.items.toSpliced(at, 1, ...items));
    if (items.some(({ plain }) => plain.isGenerated)) this.#onGenerated();
    for (const item of items) void this.send(item, replaced);
  }

  /** If the item's file can't be read or stored, the `replaced` item comes back. */
  private async send(item: MediaItem, replaced?: MediaItem): Promise<void> {
    try {
      // The order matters: begin() sets `prepared`, which the second entry reads. The replaced
      // item ends only after the new file is stored, so until then it can still return.
      await Promise.all([item.begin(), item.prepared.then(() => replaced?.end())]);
    } catch (error) {
      item.end();
      // Puts `replaced` exactly where the failed item stood, or drops that item if it replaced
      // nothing.
      this.show(this.items.flatMap((other) => (other === item ? (replaced ?? []) : other)));
      CustomSnackBar.showCenterToast(
        `${replaced ? "更换失败" : "选择媒体失败"}：${messageOf(error)}`,
      );
    }
  }

  private show(items: readonly MediaItem[]): void {
    this.items = items;
    this.#onChange();
  }
}
