import { makeAutoObservable, observableRef } from "mobx";
import type { Tile } from "./useGridLayout";

/** A place on the page that shows one tile now and another later. */
export class Slot {
  constructor(
    readonly id: number,
    public tile: Tile,
  ) {
    makeAutoObservable(this, { id: false, tile: observableRef });
  }
}

/** So many screens are drawn above and below the one in sight: a fling is faster than the drawing. */
const AHEAD = 1;
/** So long after the last movement a scroll is over. */
const REST_MS = 200;

/**
 * Draws the tiles near the screen of a list that may be endless. Tiles that have gone by make room for
 * those to come, and out of sight only one changes in a frame: so no frame of a scroll has much to do.
 */
export class TilePool {
  slots: readonly Slot[] = [];

  private tiles: readonly Tile[] = [];
  private top = 0;
  private height = 0;
  private frame = 0;
  private timer: ReturnType<typeof setTimeout> | undefined = undefined;

  constructor() {
    makeAutoObservable<this, "tiles" | "top" | "height" | "frame" | "timer">(this, {
      slots: observableRef,
      tiles: false,
      top: false,
      height: false,
      frame: false,
      timer: false,
    });
  }

  /** For tiles that came, went or moved. `top` is where the screen begins. */
  arrange(tiles: readonly Tile[], top: number, height: number): void {
    Object.assign(this, { tiles, top, height });
    const byId = new Map(tiles.map((tile) => [tile.id, tile]));
    for (const slot of this.slots) {
      const tile = byId.get(slot.tile.id);
      if (tile && !isSame(tile, slot.tile)) slot.tile = tile;
    }
    this.draw();
    this.slots = this.slots.filter(({ tile }) => byId.has(tile.id));
  }

  moveTo(top: number): void {
    this.top = top;
    this.draw();
  }

  stop(): void {
    cancelAnimationFrame(this.frame);
    clearTimeout(this.timer);
  }

  private draw(): void {
    this.stop();
    const wanted = this.tilesWithin(AHEAD * this.height);
    const drawn = new Set(this.slots.map(({ tile }) => tile.id));
    const missing = wanted.filter(({ id }) => !drawn.has(id));
    if (missing.length === 0) {
      this.timer = setTimeout(() => this.putInOrder(), REST_MS);
      return;
    }

    const inSight = new Set(this.tilesWithin(0));
    const urgent = missing.filter((tile) => inSight.has(tile));
    const next = urgent.length > 0 ? urgent : [this.nearest(missing)];
    this.show(next, new Set(wanted.map(({ id }) => id)));
    this.frame = requestAnimationFrame(() => this.draw());
  }

  /** Puts the slots into the order in which people read, as far as that isn't what they see anyway. */
  private putInOrder(): void {
    const sorted = this.slots.toSorted((one, other) => one.tile.top - other.tile.top);
    if (sorted.some((slot, index) => slot !== this.slots[index])) this.slots = sorted;
  }

  private show(tiles: readonly Tile[], wantedIds: ReadonlySet<string>): void {
    const free = this.slots.filter(({ tile }) => !wantedIds.has(tile.id));
    const added = tiles.flatMap((tile) => {
      const slot = free.pop();
      if (!slot) return new Slot(nextId++, tile);
      slot.tile = tile;
      return [];
    });
    if (added.length > 0) this.slots = [...this.slots, ...added];
  }

  private tilesWithin(margin: number): readonly Tile[] {
    const from = this.top - margin;
    const to = this.top + this.height + margin;
    return this.tiles.filter(({ top, height }) => top < to && top + height > from);
  }

  private nearest(tiles: readonly Tile[]): Tile {
    const middle = this.top + this.height / 2;
    const distance = ({ top }: Tile) => Math.abs(top - middle);
    return tiles.reduce((best, tile) => (distance(tile) < distance(best) ? tile : best));
  }
}

let nextId = 0;

function isSame(one: Tile, other: Tile): boolean {
  return (
    one.item === other.item &&
    one.top === other.top &&
    one.left === other.left &&
    one.width === other.width &&
    one.height === other.height
  );
}
