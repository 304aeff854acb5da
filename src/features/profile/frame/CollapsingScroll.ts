import type { FeedList } from "../../../posts/grid/FeedList";
import { returnToTop } from "../../../ui/returnToTop";

interface Parts {
  readonly page: HTMLElement;
  readonly bar: HTMLElement;
  readonly header: HTMLElement;
  readonly body: HTMLElement;
}

/**
 * Scrolls several lists with one element, and keeps a scroll position for each. Position 0 means that the
 * header has just scrolled away.
 */
export class CollapsingScroll {
  #parts: Parts | undefined;
  #shown!: FeedList;
  /** How far the header can scroll away, in pixels. */
  #room = 0;
  readonly #views = new Map<FeedList, HTMLElement>();
  readonly #sizes = new ResizeObserver(() => this.#fit());

  attach(parts: Parts): () => void {
    this.#parts = parts;
    const { page, header } = parts;
    const follow = () => this.#follow();
    page.addEventListener("scroll", follow, { passive: true });
    this.#sizes.observe(page);
    this.#sizes.observe(header);
    return () => {
      page.removeEventListener("scroll", follow);
      this.#sizes.disconnect();
    };
  }

  addView(list: FeedList, view: HTMLElement): () => void {
    this.#views.set(list, view);
    this.#sizes.observe(view);
    // The first view comes before `attach`, and `show` aligns it.
    if (this.#parts) this.align();
    return () => {
      this.#views.delete(list);
      this.#sizes.unobserve(view);
    };
  }

  /** Scrolls to where this list was left. If it was left at its top, the header stays as it is. */
  show(list: FeedList): void {
    this.#shown = list;
    this.#fit();
    this.#parts!.page.scrollTop = this.#placeOf(this.#shown);
    this.align();
  }

  /** Shifts the lists beside the one on show, so that a swipe brings each in at its own scroll position. */
  align(): void {
    const { scrollTop } = this.#parts!.page;
    for (const [list, view] of this.#views) {
      const shift = list === this.#shown ? 0 : scrollTop - this.#placeOf(list);
      view.style.transform = shift ? `translateY(${shift}px)` : "";
    }
  }

  returnToTop(): void {
    returnToTop(this.#parts!.page);
  }

  #placeOf({ scrollTop }: FeedList): number {
    const isLeftBelowTop = scrollTop > 0;
    return isLeftBelowTop
      ? this.#room + scrollTop
      : Math.min(this.#parts!.page.scrollTop, this.#room);
  }

  #follow(): void {
    const { page, header, bar } = this.#parts!;
    const gone = this.#room && Math.min(page.scrollTop / this.#room, 1);
    for (const part of [header, bar]) part.style.setProperty("--gone", gone.toFixed(3));
    this.#shown.moveTo(page.scrollTop - this.#room);
  }

  #fit(): void {
    const { page, bar, header, body } = this.#parts!;
    const room = header.offsetHeight - bar.offsetHeight;
    const isGone = this.#room > 0 && page.scrollTop >= this.#room;
    const { scrollTop } = this.#shown;

    header.style.top = `${-room}px`;
    // Makes the page long enough for the header to scroll away, however short the list is.
    const least = page.clientHeight + room - body.offsetTop;
    const { offsetHeight = 0 } = this.#views.get(this.#shown) ?? {};
    body.style.height = `${Math.max(offsetHeight, least)}px`;
    if (isGone && room !== this.#room) page.scrollTop = room + scrollTop;
    this.#room = room;
  }
}
