import { makeAutoObservable, observableRef } from "mobx";
import type { Tile } from "./useGridLayout";

type Place = Omit<Tile, "item"> & { readonly item?: unknown };

/** An element of the grid, which is reused for one tile after another. */
export class Slot<Placed extends Place = Tile> {
  /** Pictures in sight load first. */
  loadsPictures = false;

  constructor(
    readonly id: number,
    public tile: Placed,
  ) {
    makeAutoObservable(this, { id: false, tile: observableRef });
  }
}

/** How many screens of tiles are drawn above and below the visible one. */
const AHEAD = 3;
/** A scroll draws tiles outside the screen in groups of at least this many, so most frames draw nothing. */
const BATCH = 8;
/** How often the pool looks how far the list was scrolled. */
const LOOK_EVERY_MS = 100;

export class TilePool<Placed extends Place = Tile> {
  slots: readonly Slot<Placed>[] = [];

  #tiles: readonly Placed[] = [];
  #top = 0;
  #height = 0;
  #topBefore = 0;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    makeAutoObservable(this, { slots: observableRef });
  }

  /** `top` is the scroll position, and `height` the height of the screen. */
  arrange(tiles: readonly Placed[], top: number, height: number): void {
    this.#tiles = tiles;
    this.#top = top;
    this.#height = height;
    const byId = new Map(tiles.map((tile) => [tile.id, tile]));
    for (const slot of this.slots) {
      const tile = byId.get(slot.tile.id);
      if (tile && !isSame(tile, slot.tile)) slot.tile = tile;
    }
    this.draw();
    this.slots = this.slots.filter(({ tile }) => byId.has(tile.id));
    this.loadPictures();
  }

  moveTo(top: number): void {
    this.#top = top;
    this.draw();
  }

  stop(): void {
    clearTimeout(this.#timer);
    this.#timer = undefined;
  }

  private draw(): void {
    const inSight = this.missingWithin(0);
    const near = this.missingWithin(AHEAD);
    if (inSight.length > 0) this.show(inSight);
    else if (near.length >= BATCH) this.show(near);
    this.#timer ??= this.lookSoon();
  }

  private lookSoon() {
    this.#topBefore = this.#top;
    return setTimeout(() => this.look(), LOOK_EVERY_MS);
  }

  private look(): void {
    const isBusy = this.loadPictures() || this.#top !== this.#topBefore || this.prepare();
    this.#timer = isBusy ? this.lookSoon() : undefined;
  }

  /** Draws what is near. Returns whether any of it was missing. */
  private prepare(): boolean {
    const near = this.missingWithin(AHEAD);
    this.show(near);
    const sorted = this.slots.toSorted((one, other) => one.tile.top - other.tile.top);
    if (sorted.some((slot, index) => slot !== this.slots[index])) this.slots = sorted;
    return near.length > 0;
  }

  /** Returns false if all pictures are loading already. */
  private loadPictures(): boolean {
    const waiting = this.slots.filter(({ loadsPictures }) => !loadsPictures);
    const inSight = waiting.filter(({ tile }) => this.isWithin(0, tile));
    for (const slot of inSight.length > 0 ? inSight : waiting) slot.loadsPictures = true;
    return waiting.length > 0;
  }

  private show(tiles: readonly Placed[]): void {
    const wanted = new Set(this.tilesWithin(AHEAD).map(({ id }) => id));
    const free = this.slots.filter(({ tile }) => !wanted.has(tile.id));
    const added = tiles.flatMap((tile) => {
      const slot = free.pop();
      if (!slot) return new Slot(nextId++, tile);
      slot.tile = tile;
      slot.loadsPictures = false;
      return [];
    });
    if (added.length > 0) this.slots = [...this.slots, ...added];
  }

  private missingWithin(screens: number): readonly Placed[] {
    const drawn = new Set(this.slots.map(({ tile }) => tile.id));
    return this.tilesWithin(screens).filter(({ id }) => !drawn.has(id));
  }

  private tilesWithin(screens: number): readonly Placed[] {
    return this.#tiles.filter((tile) => this.isWithin(screens, tile));
  }

  private isWithin(screens: number, { top, height }: Placed): boolean {
    const from = this.#top - screens * this.#height;
    const to = this.#top + (1 + screens) * this.#height;
    return top < to && top + height > from;
  }
}

let nextId = 0;

function isSame(one: Place, other: Place): boolean {
  return (
    one.item === other.item &&
    one.top === other.top &&
    one.left === other.left &&
    one.width === other.width &&
    one.height === other.height
  );
}
