/*
 * Renders solids into a picture by following a ray through each pixel. `photograph` first tests
 * blocks of pixels with `march`, then `expose` finds the surface for the pixels of the blocks that
 * remain, and works out its normal, shadow and colour. All of these steps rest on `measure`, which
 * returns the distance to the joined parts and leaves in `nearest`, `second` and `share` which
 * parts the surface belongs to. Those fields hold for the last measured point only, so they must
 * be read before the next call.
 */
import { type Canvas, createCanvas } from "@napi-rs/canvas";
import { type Rgb, rgbOf } from "./colour";
import type { Light } from "./light";
import type { Point, Solid } from "./solids";

export interface Material {
  /**
   * A function gets the point in the sculpture's own coordinates, so a pattern stays on the
   * surface when the camera turns.
   */
  readonly colour: string | ((x: number, y: number, z: number) => Rgb);
  /** From 0 to 1. */
  readonly glow?: number;
  /** From 0 to 1. */
  readonly gloss?: number;
}

interface Lamp {
  readonly at: Point;
  readonly colour: string;
  readonly radius: number;
}

interface Part {
  readonly solid: Solid;
  readonly material: Material;
  /** How far the part and those added before it blend into each other, in units. */
  readonly melt: number;
}

export interface View {
  readonly yaw?: number;
  /** The camera's tilt in radians. If it is positive, the camera looks down from above. */
  readonly pitch?: number;
  /** In units from the sculpture's origin (0, 0, 0), with y upwards. */
  readonly frame?: {
    readonly left: number;
    readonly right: number;
    readonly top: number;
    readonly bottom: number;
  };
}

/** A picture of a sculpture. `x` and `y` are the pixels at which the sculpture's origin (0, 0, 0) lies. */
export interface Cast {
  readonly canvas: Canvas;
  readonly x: number;
  readonly y: number;
  /** Pixels per unit of the sculpture. */
  readonly scale: number;
  /** An upper limit for half the sculpture's width, in its own units. */
  readonly breadth: number;
  /** In units from the sculpture's origin, with y downwards. */
  readonly lamps: readonly {
    readonly x: number;
    readonly y: number;
    readonly colour: string;
    readonly radius: number;
  }[];
}

/** The `glow` of materials that set none. */
const PRESENCE = 0.14;
const MOST_STEPS = 56;
const BLOCK = 8;

export class Sculpture {
  /**
   * The order matters: each part melts into the shape that the parts before it have formed.
   */
  private readonly parts: Part[] = [];
  private readonly lamps: Lamp[] = [];
  /**
   * Five numbers for each part: the centre's x, y and z, the reach and the melt. `photograph`
   * fills it anew, and `measure` steps through it by fives, so both must agree on this layout.
   */
  private bounds = new Float64Array();
  /** The index of the part nearest to the last measured point. */
  private nearest = 0;
  /** The index of the part that melts into the nearest part, if `share` isn't 0. */
  private second = 0;
  /** How much of the colour comes from `second`, from 0 to 0.5. */
  private share = 0;

  add(material: Material | string, solid: Solid, melt = 0): this {
    this.parts.push({
      solid,
      melt,
      material: typeof material === "string" ? { colour: material } : material,
    });
    return this;
  }

  /** Adds only the light of a lamp. */
  lamp(at: Point, radius: number, colour = "#ffb655"): this {
    this.lamps.push({ at, colour, radius });
    return this;
  }

  /**
   * Renders the sculpture with `wanted` pixels per unit, or with fewer if the picture would have more than
   * `most` pixels.
   */
  photograph(
    light: Light,
    depth: number,
    wanted: number,
    { yaw = 0, pitch = 0, frame }: View = {},
    most = Infinity,
  ): Cast {
    this.bounds = Float64Array.from(
      this.parts.flatMap(({ solid, melt }) => [...solid.centre, solid.reach, melt]),
    );
    // The radius of a ball around the origin that holds every part, with 4% to spare. Rays start
    // at its front and give up at its back.
    const reach =
      Math.max(...this.parts.map(({ solid }) => Math.hypot(...solid.centre) + solid.reach)) * 1.04;
    const camera = cameraAt(yaw, pitch);
    const whole = this.outline(camera);
    // The frame can only crop the sculpture's outline, not widen it. Right and top stay at least
    // one unit from left and bottom, so the picture never has a size of zero.
    const left = Math.max(whole.left, frame?.left ?? -Infinity);
    const right = Math.max(left + 1, Math.min(whole.right, frame?.right ?? Infinity));
    const bottom = Math.max(whole.bottom, frame?.bottom ?? -Infinity);
    const top = Math.max(bottom + 1, Math.min(whole.top, frame?.top ?? Infinity));
    // For 200 by 100 units, a `most` of 20000 allows one pixel per unit, even if `wanted` is 2.
    // Without a limit the root is infinite and `wanted` counts.
    const scale = Math.min(wanted, Math.sqrt(most / ((right - left) * (top - bottom))));
    const [width, height] = [Math.ceil((right - left) * scale), Math.ceil((top - bottom) * scale)];
    const canvas = createCanvas(width, height);
    const pen = canvas.getContext("2d");
    const image = pen.createImageData(width, height);
    const shade = shader(light, depth, camera);

    // Skips blocks of pixels that the sculpture doesn't reach.
    const radius = (BLOCK * 0.75) / scale;
    for (let row = 0; row < height; row += BLOCK)
      for (let column = 0; column < width; column += BLOCK) {
        // From a block's centre to its corner it is 8 × 0.71 = 5.7 pixels. The radius of 6 pixels
        // covers that, so a surface that only touches a corner still counts.
        const start = this.march(
          camera,
          left + (column + BLOCK / 2) / scale,
          top - (row + BLOCK / 2) / scale,
          reach,
          radius,
        );
        if (start === undefined) continue;
        // The rays of the single pixels start `radius` closer to the camera than the block's ray
        // stopped, since the surface may bulge forward beside the block's centre.
        for (let y = row; y < Math.min(height, row + BLOCK); y++)
          for (let x = column; x < Math.min(width, column + BLOCK); x++)
            this.expose(
              camera,
              shade,
              left + (x + 0.5) / scale,
              top - (y + 0.5) / scale,
              start + radius,
              reach,
              1 / scale,
              image.data,
              (y * width + x) * 4,
            );
      }
    pen.putImageData(image, 0, 0);
    // Moves the lamps from the sculpture's space into the picture's plane. `y` changes its sign
    // because it runs downwards there.
    const lamps = this.lamps.map(({ at, ...lamp }) => ({
      ...lamp,
      x: dot(camera.right, at),
      y: -dot(camera.up, at),
    }));
    return {
      canvas,
      x: -left * scale,
      y: top * scale,
      scale,
      lamps,
      breadth: (whole.right - whole.left) / 2,
    };
  }

  /**
   * Takes each part as a ball around its centre, which looks the same from all sides, so only the
   * centres need projecting. The extra unit leaves room around the edge.
   */
  private outline({ right, up }: Camera) {
    const balls = this.parts.map(({ solid }) => ({
      x: dot(right, solid.centre),
      y: dot(up, solid.centre),
      reach: solid.reach + 1,
    }));
    return {
      left: Math.min(...balls.map(({ x, reach }) => x - reach)),
      right: Math.max(...balls.map(({ x, reach }) => x + reach)),
      top: Math.max(...balls.map(({ y, reach }) => y + reach)),
      bottom: Math.min(...balls.map(({ y, reach }) => y - reach)),
    };
  }

  /** Follows a ray until it is within `radius` of a surface. */
  private march(
    { right, up, back }: Camera,
    x: number,
    y: number,
    reach: number,
    radius: number,
  ): number | undefined {
    // `z` runs along the camera's `back` axis, so it falls as the ray moves away from the camera.
    // Each step is as long as the distance to the nearest surface, so it can't jump over one if
    // the distances are exact.
    let z = reach;
    for (let step = 0; step < MOST_STEPS && z > -reach; step++) {
      const distance = this.measure(
        right[0] * x + up[0] * y + back[0] * z,
        right[1] * x + up[1] * y + back[1] * z,
        right[2] * x + up[2] * y + back[2] * z,
      );
      if (distance < radius) return z;
      z -= distance;
    }
    return undefined;
  }

  private expose(
    camera: Camera,
    shade: Shader,
    x: number,
    y: number,
    from: number,
    reach: number,
    pixel: number,
    out: Uint8ClampedArray,
    at: number,
  ): void {
    const { right, up, back } = camera;
    const baseX = right[0] * x + up[0] * y;
    const baseY = right[1] * x + up[1] * y;
    const baseZ = right[2] * x + up[2] * y;
    let z = from;
    // Starting at one pixel means that only rays passing closer than that are remembered as near
    // misses.
    let closest = pixel;
    let closestZ = 0;
    let isHit = false;
    for (let step = 0; step < MOST_STEPS && z > -reach; step++) {
      const distance = this.measure(baseX + back[0] * z, baseY + back[1] * z, baseZ + back[2] * z);
      if (distance < closest) {
        closest = distance;
        closestZ = z;
      }
      if (distance < pixel * 0.12) {
        isHit = true;
        break;
      }
      // Going only 90% of the way leaves some slack where distances are inexact. The least step, a
      // tenth of a pixel, keeps rays that graze a surface moving.
      z -= Math.max(distance * 0.9, pixel * 0.1);
    }
    // A near miss counts too, which smooths the outline.
    if (!isHit && closest >= pixel) return;
    const depth = isHit ? z : closestZ;
    const point: Point = [
      baseX + back[0] * depth,
      baseY + back[1] * depth,
      baseZ + back[2] * depth,
    ];
    const here = this.measure(point[0], point[1], point[2]);
    // Read out now, since the measurements for the normal, the gaps and the shadow overwrite these
    // fields.
    const { nearest, second, share } = this;
    const step = pixel * 1.2;
    // The distance grows fastest straight away from the surface, so its increase along the three
    // axes gives the normal.
    const normal = unit([
      this.measure(point[0] + step, point[1], point[2]) - here,
      this.measure(point[0], point[1] + step, point[2]) - here,
      this.measure(point[0], point[1], point[2] + step) - here,
    ]);
    // Darkens the point if other surfaces are close to it.
    let open = 1;
    // Over an open surface, the distance at each gap is about the gap itself and nothing is taken
    // off. If another surface reaches all three points, each takes off 1 / 3.4, which leaves about
    // 0.12.
    for (const far of [0.02, 0.05, 0.1]) {
      const gap = far * reach;
      const distance = this.measure(
        point[0] + normal[0] * gap,
        point[1] + normal[1] * gap,
        point[2] + normal[2] * gap,
      );
      open -= Math.max(0, gap - distance) / gap / 3.4;
    }
    const first = this.parts[nearest]!.material;
    const other = this.parts[second]!.material;
    const own = colourAt(first, point);
    // Only the colour is blended where parts melt together. Glow and gloss come from the nearest
    // part alone.
    const colour = share > 0.01 ? blend(own, colourAt(other, point), share) : own;
    const result = shade(
      colour,
      normal,
      open,
      this.shadow(point, normal, camera.light, reach),
      first,
    );
    out[at] = result[0];
    out[at + 1] = result[1];
    out[at + 2] = result[2];
    // A ray that misses by a quarter of a pixel gets 75% opacity.
    out[at + 3] = isHit ? 255 : 255 * (1 - closest / pixel);
  }

  private shadow(point: Point, normal: Point, light: Point, reach: number): number {
    // A side turned away from the light needs no search for a shadow, since the shader's `direct`
    // already makes it dark.
    if (normal[0] * light[0] + normal[1] * light[1] + normal[2] * light[2] <= 0) return 1;
    // Starts a little off the surface, or the point would lie in its own shadow.
    let [free, travelled] = [1, reach * 0.03];
    for (let step = 0; step < 9 && travelled < reach * 0.9; step++) {
      const distance = this.measure(
        point[0] + light[0] * travelled,
        point[1] + light[1] * travelled,
        point[2] + light[2] * travelled,
      );
      // Rays that barely pass an obstacle get a part of the light, which softens the shadow's
      // edge. Passing at a distance of 1 after travelling 12 leaves 6 × 1 / 12 = 0.5.
      free = Math.min(free, (6 * distance) / travelled);
      if (free <= 0) return 0;
      travelled += Math.max(distance, reach * 0.04);
    }
    return free;
  }

  private measure(x: number, y: number, z: number): number {
    const { bounds, parts } = this;
    let best = 1e9;
    this.share = 0;
    for (let index = 0, at = 0; index < parts.length; index++, at += 5) {
      const dx = x - bounds[at]!;
      const dy = y - bounds[at + 1]!;
      const dz = z - bounds[at + 2]!;
      const melt = bounds[at + 4]!;
      const limit = best + melt + bounds[at + 3]!;
      // Skips parts too far away to change the result. With a best of 2, a melt of 1 and a reach
      // of 5, that is any part whose centre is more than 8 away. Inside a solid `best` is
      // negative, and the check for a positive limit keeps its square from misleading the
      // comparison.
      if (limit > 0 && dx * dx + dy * dy + dz * dz > limit * limit) continue;
      const distance = parts[index]!.solid.distance(x, y, z);
      const gap = best - distance;
      // With a melt of 0 this is never true, so the division below can't be by zero.
      if (gap < melt && gap > -melt) {
        const overlap = 0.5 + gap / melt / 2;
        // Must come before `nearest` changes, since the part that was nearest so far becomes the
        // second.
        this.second = gap > 0 ? this.nearest : index;
        this.share = gap > 0 ? 1 - overlap : overlap;
        if (gap > 0) this.nearest = index;
        // Fills the seam between two parts. If both are 4 away and the melt is 2, `overlap` is 0.5
        // and the result is 4 - 0.25 = 3.75, so the surface swells there.
        best = distance * overlap + best * (1 - overlap) - melt * 0.5 * overlap * (1 - overlap);
      } else if (gap > 0) {
        best = distance;
        this.nearest = index;
        this.share = 0;
      }
    }
    return best;
  }
}

/**
 * Unit vectors in the sculpture's space. `back` points from the sculpture to the camera, and
 * `light` towards the main light.
 */
interface Camera {
  readonly right: Point;
  readonly up: Point;
  readonly back: Point;
  readonly light: Point;
}

/**
 * Without yaw and pitch, the axes are simply x, y and z. A positive pitch lifts `back` upwards,
 * which puts the camera above the sculpture.
 */
function cameraAt(yaw: number, pitch: number): Camera {
  const [cy, sy, cp, sp] = [Math.cos(yaw), Math.sin(yaw), Math.cos(pitch), Math.sin(pitch)];
  return {
    right: [cy, 0, -sy],
    up: [-sy * sp, cp, -cy * sp],
    back: [sy * cp, sp, cy * cp],
    light: [0, 1, 0],
  };
}

type Shader = (colour: Rgb, normal: Point, open: number, sunlit: number, material: Material) => Rgb;

/** Also sets `camera.light`. */
function shader(light: Light, depth: number, camera: Camera): Shader {
  const side = light.from.x < 0.5 ? -1 : 1;
  const inView = (x: number, y: number, z: number): Point =>
    unit(
      [0, 1, 2].map(
        (axis) => camera.right[axis]! * x + camera.up[axis]! * y + camera.back[axis]! * z,
      ) as unknown as Point,
    );
  // Both directions are set relative to the camera, so the light keeps its side of the picture
  // however the sculpture is turned.
  const key = inView(side * 0.75, 0.75, 0.65);
  const behind = inView(side * 0.85, 0.45, -0.75);
  Object.assign(camera, { light: key });
  const [sun, shade, haze] = [rgbOf(light.sun), rgbOf(light.shade), rgbOf(light.haze)];
  const isNight = light.hour === "night";
  const rimStrength = { dawn: 0.7, day: 0.3, dusk: 0.9, night: 0.75 }[light.hour];
  // The same formula as in `Scene.tone`, so that sculptures fade into the haze like painted planes
  // at their depth. At depth 1 there is none.
  const distance = Math.min(1, light.density * (1 - depth) ** 1.4);
  const [lift, trueness] = isNight ? [46, 0.36] : [40, 0.5];
  const half = unit([key[0] + camera.back[0], key[1] + camera.back[1], key[2] + camera.back[2]]);
  return (colour, normal, open, sunlit, { glow = PRESENCE, gloss = 0 }) => {
    const facing = Math.max(0, dot(normal, camera.back));
    // Light reaches a little past the edge of the lit side, until the dot product is -0.25. A full
    // shadow still leaves 35% of it.
    const direct = Math.max(0, dot(normal, key) * 0.8 + 0.2) * (0.35 + 0.65 * sunlit);
    const lit = Math.min(1, direct * 0.95 + 0.12 + normal[1] * 0.1);
    const rim = Math.min(
      1,
      (1 - facing) ** 2.6 * Math.max(0, dot(normal, behind) + 0.15) * rimStrength,
    );
    const shine = gloss > 0 ? gloss * Math.max(0, dot(normal, half)) ** 40 * 205 : 0;
    // The order counts: gaps darken the lit colour first, then rim and shine go on top at full
    // strength, then glow pulls towards the material's own colour, and haze covers the result.
    // Values above 255 are cut off when `expose` writes them to the clamped array.
    const channel = (own: number, sunny: number, shady: number, hazy: number) => {
      const dark = (own * (shady + lift)) / 255;
      const bright = (own * sunny) / 255;
      let value = dark + (bright * (1 - trueness) + own * trueness - dark) * lit;
      value *= 0.45 + 0.55 * open;
      value += (sunny - value * 0.3) * rim + shine;
      value += (own * 1.12 - value) * glow;
      return value + (hazy - value) * distance * (1 - glow * 0.7);
    };
    return [
      channel(colour[0], sun[0], shade[0], haze[0]),
      channel(colour[1], sun[1], shade[1], haze[1]),
      channel(colour[2], sun[2], shade[2], haze[2]),
    ];
  };
}

/**
 * Shared by all sculptures, since `expose` asks for a colour at each pixel it paints and would
 * otherwise parse the same text again and again.
 */
const colourCache = new Map<string, Rgb>();

function colourAt({ colour }: Material, [x, y, z]: Point): Rgb {
  if (typeof colour === "function") return colour(x, y, z);
  let known = colourCache.get(colour);
  if (!known) colourCache.set(colour, (known = rgbOf(colour)));
  return known;
}

const blend = (from: Rgb, to: Rgb, share: number): Rgb => [
  from[0] + (to[0] - from[0]) * share,
  from[1] + (to[1] - from[1]) * share,
  from[2] + (to[2] - from[2]) * share,
];

const dot = (a: Point, b: Point) => a[0] * b[0] + a[1] * b[1] + a[2] * b[2];

function unit([x, y, z]: Point): Point {
  // A vector of length 0 stays 0 instead of turning into NaN.
  const length = Math.sqrt(x * x + y * y + z * z) || 1;
  return [x / length, y / length, z / length];
}
