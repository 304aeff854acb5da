import { makeAutoObservable, observableRef } from "mobx";
import type { Tile } from "./useGridLayout";

type Place = Omit<Tile, "item"> & { readonly item?: unknown };

/** An element of the grid, which is reused for one tile after another. */
export class Slot<Placed extends Place = Tile> {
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
/** A scroll counts as over this long after its last event. */
const REST_MS = 200;

export class TilePool<Placed extends Place = Tile> {
  slots: readonly Slot<Placed>[] = [];

  #tiles: readonly Placed[] = [];
  #top = 0;
  #height = 0;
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
  }

  moveTo(top: number): void {
    this.#top = top;
    this.draw();
  }

  stop(): void {
    clearTimeout(this.#timer);
  }

  private draw(): void {
    const inSight = this.missingWithin(0);
    const near = this.missingWithin(AHEAD);
    if (inSight.length > 0) this.show(inSight);
    else if (near.length >= BATCH) this.show(near);
    this.stop();
    this.#timer = setTimeout(() => this.rest(), REST_MS);
  }

  private rest(): void {
    this.show(this.missingWithin(AHEAD));
    const sorted = this.slots.toSorted((one, other) => one.tile.top - other.tile.top);
    if (sorted.some((slot, index) => slot !== this.slots[index])) this.slots = sorted;
  }

  private show(tiles: readonly Placed[]): void {
    const wanted = new Set(this.tilesWithin(AHEAD).map(({ id }) => id));
    const free = this.slots.filter(({ tile }) => !wanted.has(tile.id));
    const added = tiles.flatMap((tile) => {
      const slot = free.pop();
      if (!slot) return new Slot(nextId++, tile);
      slot.tile = tile;
      return [];
    });
    if (added.length > 0) this.slots = [...this.slots, ...added];
  }

  private missingWithin(screens: number): readonly Placed[] {
    const drawn = new Set(this.slots.map(({ tile }) => tile.id));
    return this.tilesWithin(screens).filter(({ id }) => !drawn.has(id));
  }

  private tilesWithin(screens: number): readonly Placed[] {
    const from = this.#top - screens * this.#height;
    const to = this.#top + (1 + screens) * this.#height;
    return this.#tiles.filter(({ top, height }) => top < to && top + height > from);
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
