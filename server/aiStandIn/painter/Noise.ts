/*
 * Gives smooth random values over a plane by blending between the points of a grid of dice rolls.
 * The grid is filled once, so a point keeps its value for the life of the instance, and the
 * pattern repeats every 256 units.
 */
import type { Dice } from "../../media/Dice";

const GRID = 256;

export class Noise {
  private readonly values: Float32Array;

  constructor(dice: Dice) {
    this.values = Float32Array.from({ length: GRID * GRID }, () => dice.roll());
  }

  /** The value at a point, from 0 to 1. */
  at(x: number, y = 0): number {
    const [left, top] = [Math.floor(x), Math.floor(y)];
    const [across, down] = [ease(x - left), ease(y - top)];
    const upper = blend(this.value(left, top), this.value(left + 1, top), across);
    const lower = blend(this.value(left, top + 1), this.value(left + 1, top + 1), across);
    return blend(upper, lower, down);
  }

  /** Averages layers of noise, each twice as fine as the one before and half as strong. */
  layered(x: number, y = 0, octaves = 5): number {
    let [sum, weight, total, scale] = [0, 1, 0, 1];
    for (let octave = 0; octave < octaves; octave++) {
      sum += this.at(x * scale + octave * 17.3, y * scale + octave * 9.1) * weight;
      total += weight;
      weight /= 2;
      scale *= 2;
    }
    // Five octaves weigh 1.9375 in all; dividing by that keeps the result between 0 and 1.
    return sum / total;
  }

  private value(x: number, y: number): number {
    // The mask wraps coordinates around the grid, -1 to 255 and 256 to 0. It needs a `GRID` that
    // is a power of two.
    return this.values[(y & (GRID - 1)) * GRID + (x & (GRID - 1))]!;
  }
}

/**
 * Flat at 0 and 1, so that no creases show along the grid's lines.
 */
const ease = (share: number) => share * share * (3 - 2 * share);
const blend = (from: number, to: number, share: number) => from + (to - from) * share;
