import { type Canvas, createCanvas, type SKRSContext2D } from "@napi-rs/canvas";
import type { Dice } from "../../media/Dice";
import { Noise } from "./Noise";
import { mix, under } from "./colour";
import type { Look } from "./figures/person";
import type { Light } from "./light";

export type Pen = SKRSContext2D;

export interface Motion {
  /** The speed sideways, in units per second. */
  readonly drift?: number;
  /** The point around which the plane rocks like a boat. */
  readonly bob?: readonly [x: number, y: number];
  /** Sways the plane like grass in the wind. The number is the y coordinate that stays in place. */
  readonly sway?: number;
  /** Ripples the plane like water. The number is the y coordinate at which the water begins. */
  readonly ripple?: number;
  /** Adds the plane's colours to those behind it, as light does, and makes the plane flicker a little. */
  readonly shines?: boolean;
  /** Keeps `merge` from joining the plane with its neighbours. */
  readonly isApart?: boolean;
  /** Keeps the plane in its place while the camera moves. */
  readonly isFixed?: boolean;
}

export interface Plane {
  /** From 0, the sky, to 1, right in front of the camera. */
  readonly depth: number;
  readonly motion: Motion;
  readonly canvas?: Canvas;
  /** Draws the plane anew for each frame, in place of a `canvas`. */
  readonly draw?: (pen: Pen, seconds: number) => void;
}

/** The length of a scene's shorter side, in units that don't depend on the number of pixels. */
const SHORT_SIDE = 1000;
/** How far planes are painted beyond the picture's edges, so that the camera can move. */
export const MARGIN = 60;

export class Scene {
  readonly planes: Plane[] = [];
  readonly cast: Look[] = [];
  readonly noise: Noise;
  readonly width: number;
  readonly height: number;
  /** How many pixels one unit of the scene takes. */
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
   * The y coordinate at this share of the picture's height. In pictures taller than 3:4 it lies further up,
   * since lists crop them.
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

  /** Paints a plane out of focus, by drawing it `times` smaller. */
  paintSoft(depth: number, times: number, draw: (pen: Pen) => void, motion: Motion = {}): void {
    const { width, height } = this.canvas();
    const canvas = createCanvas(Math.ceil(width / times), Math.ceil(height / times));
    const pen = canvas.getContext("2d");
    pen.scale(this.scale / times, this.scale / times);
    pen.translate(MARGIN, MARGIN);
    draw(pen);
    this.planes.push({ depth, motion, canvas });
  }

  /** Paints a plane behind the existing ones that are closer. */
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

  /** Joins some neighbouring planes, so that less is drawn. */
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

  soften(times: number): void {
    this.retouch((sharp) => {
      const canvas = createCanvas(Math.ceil(sharp.width / times), Math.ceil(sharp.height / times));
      const pen = canvas.getContext("2d");
      pen.filter = "blur(1.2px)";
      pen.drawImage(sharp, 0, 0, canvas.width, canvas.height);
      return canvas;
    });
  }

  /** Draws all planes painted so far into one picture, with its margins. */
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

  /**
   * How a colour looks at this depth, in the scene's light. `lit` goes from 0, in the shade, to 1, in full
   * light.
   */
  tone(colour: string, depth: number, lit = 0.5): string {
    const { sun, shade, haze, density } = this.light;
    const inShade = under(colour, shade);
    const inLight = mix(under(colour, sun), colour, this.light.hour === "night" ? 0 : 0.35);
    const distance = Math.min(1, density * (1 - depth) ** 1.4);
    return mix(mix(inShade, inLight, lit), haze, distance);
  }
}

const isPlain = ({ motion }: Plane) => Object.keys(motion).length === 0;
