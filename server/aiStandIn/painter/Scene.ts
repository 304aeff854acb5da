import { type Canvas, createCanvas, type SKRSContext2D } from "@napi-rs/canvas";
import type { Dice } from "../../media/Dice";
import { Noise } from "./Noise";
import { mix, under } from "./colour";
import type { Look } from "./figures/person";
import type { Light } from "./light";

export type Pen = SKRSContext2D;

/** How a plane moves in a film, by itself. */
export interface Motion {
  /** Units per second, sideways. */
  readonly drift?: number;
  /** Up and down like a boat, around a point. */
  readonly bob?: readonly [x: number, y: number];
  /** Like grass in the wind, from a height upwards. */
  readonly sway?: number;
  /** Like a surface of water, from a height downwards. */
  readonly ripple?: number;
  /** Adds its light to what lies behind, and flickers a little. */
  readonly shines?: boolean;
  /** Keeps its own plane. */
  readonly isApart?: boolean;
  /** Stays where it is, whatever the camera does. */
  readonly isFixed?: boolean;
}

export interface Plane {
  /** 0 is the sky, 1 what the camera nearly touches. */
  readonly depth: number;
  readonly motion: Motion;
  readonly canvas?: Canvas;
  /** Drawn anew for each moment. */
  readonly draw?: (pen: Pen, seconds: number) => void;
}

/** The shorter side of every scene; all measures in drawings are in these units. */
const SHORT_SIDE = 1000;
/** What is painted beyond each edge, for the camera to move. */
export const MARGIN = 60;

/** Planes behind each other, like a paper theatre. */
export class Scene {
  readonly planes: Plane[] = [];
  /** What the people in it look like. */
  readonly cast: Look[] = [];
  readonly noise: Noise;
  readonly width: number;
  readonly height: number;
  /** Pixels per unit. */
  readonly scale: number;

  constructor(
    readonly pixels: { readonly width: number; readonly height: number },
    readonly light: Light,
    readonly dice: Dice,
    readonly isFilm = false,
  ) {
    this.scale = Math.min(pixels.width, pixels.height) / SHORT_SIDE;
    this.width = pixels.width / this.scale;
    this.height = pixels.height / this.scale;
    this.noise = new Noise(dice);
  }

  /**
   * A height near the lower edge, by its share in a picture of 3:4. Taller ones are cut to that shape, or
   * even a square, wherever they are listed: what matters must then lie further from the edge.
   */
  low(share: number): number {
    const excess = Math.max(0, (this.height * 3) / (this.width * 4) - 1);
    return this.height * (1 - (1 - share) * (1 + 2.4 * excess));
  }

  paint(depth: number, draw: (pen: Pen) => void, motion: Motion = {}): void {
    const canvas = this.canvas();
    draw(this.penOn(canvas));
    this.planes.push({ depth, motion, canvas });
  }

  /** Paints coarsely, as things look that are out of focus. */
  paintSoft(depth: number, times: number, draw: (pen: Pen) => void, motion: Motion = {}): void {
    const { width, height } = this.canvas();
    const canvas = createCanvas(Math.ceil(width / times), Math.ceil(height / times));
    const pen = canvas.getContext("2d");
    pen.scale(this.scale / times, this.scale / times);
    pen.translate(MARGIN, MARGIN);
    draw(pen);
    this.planes.push({ depth, motion, canvas });
  }

  /** Paints behind what already stands closer, as a boat lies behind the shore. */
  paintBehind(depth: number, draw: (pen: Pen) => void, motion?: Motion): void {
    this.paint(depth, draw, motion);
    const own = this.planes.pop()!;
    const at = this.planes.findIndex((plane) => plane.depth > depth);
    this.planes.splice(at < 0 ? this.planes.length : at, 0, own);
  }

  animate(depth: number, draw: (pen: Pen, seconds: number) => void): void {
    this.planes.push({ depth, motion: {}, draw });
  }

  retouch(work: (canvas: Canvas) => Canvas): void {
    for (const [index, plane] of this.planes.entries())
      if (plane.canvas) this.planes[index] = { ...plane, canvas: work(plane.canvas) };
  }

  /** Makes one plane of neighbours that never move apart. */
  merge(): void {
    const merged: Plane[] = [];
    for (const plane of this.planes) {
      const last = merged.at(-1);
      if (
        last?.canvas &&
        plane.canvas?.width === last.canvas.width &&
        isPlain(last) &&
        isPlain(plane) &&
        plane.depth - last.depth < 0.12
      )
        last.canvas
          .getContext("2d")
          .drawImage(
            plane.canvas,
            -MARGIN,
            -MARGIN,
            this.width + 2 * MARGIN,
            this.height + 2 * MARGIN,
          );
      else merged.push(plane);
    }
    this.planes.splice(0, Infinity, ...merged);
  }

  /** Puts all planes so far out of focus. */
  soften(times: number): void {
    this.retouch((sharp) => {
      const canvas = createCanvas(Math.ceil(sharp.width / times), Math.ceil(sharp.height / times));
      const pen = canvas.getContext("2d");
      pen.filter = "blur(1.2px)";
      pen.drawImage(sharp, 0, 0, canvas.width, canvas.height);
      return canvas;
    });
  }

  /** All planes so far as one picture, margins included. */
  flatten(): Canvas {
    const canvas = this.canvas();
    const pen = this.penOn(canvas);
    for (const plane of this.planes) {
      pen.globalCompositeOperation = plane.motion.shines ? "lighter" : "source-over";
      if (plane.canvas)
        pen.drawImage(
          plane.canvas,
          -MARGIN,
          -MARGIN,
          this.width + 2 * MARGIN,
          this.height + 2 * MARGIN,
        );
      plane.draw?.(pen, 0);
    }
    return canvas;
  }

  canvas(): Canvas {
    return createCanvas(
      Math.round((this.width + 2 * MARGIN) * this.scale),
      Math.round((this.height + 2 * MARGIN) * this.scale),
    );
  }

  penOn(canvas: Canvas): Pen {
    const pen = canvas.getContext("2d");
    pen.scale(this.scale, this.scale);
    pen.translate(MARGIN, MARGIN);
    return pen;
  }

  /** How a thing of this colour looks from here, `lit` from 0 (in the shade) to 1 (in full light). */
  tone(colour: string, depth: number, lit = 0.5): string {
    const { sun, shade, haze, density } = this.light;
    const inShade = under(colour, shade);
    const inLight = mix(under(colour, sun), colour, this.light.hour === "night" ? 0 : 0.35);
    const distance = Math.min(1, density * (1 - depth) ** 1.4);
    return mix(mix(inShade, inLight, lit), haze, distance);
  }
}

const isPlain = ({ motion }: Plane) => Object.keys(motion).length === 0;
