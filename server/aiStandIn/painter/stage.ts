/*
 * Puts sculptures into a scene as flat pictures and adds what ties them to their surroundings: a
 * shadow and grass on land, a reflection on water, and glowing lamps in dim light. Each sculpture
 * is photographed first, and the callbacks given to the scene only draw the result. Changes at
 * single moments of a film are a second, smaller photograph laid over the first, so both need the
 * same placing.
 */
import { dab, glow } from "./brushes";
import { clear, mix } from "./colour";
import { MARGIN, type Motion, type Pen, type Scene } from "./Scene";
import type { Light } from "./light";
import type { Sculpture, View } from "./Sculpture";

export interface Spot {
  /**
   * The height in the picture at which things stand, counted downwards in units of the scene.
   */
  readonly foot: number;
  readonly depth: number;
  /**
   * Decides what is added to a figure: shadow and grass on land, reflection and bobbing on water,
   * none of these in the air.
   */
  readonly ground: "land" | "water" | "air";
  /** The light on the spot, if it differs from the scene's, as indoors. */
  readonly light?: Light;
  /** Where boats lie, if there is water. */
  readonly water?: Pick<Spot, "foot" | "depth">;
  /** The colours of the grass on the spot. */
  readonly grass?: readonly string[];
}

export interface Placing extends Spot {
  readonly x: number;
  /** Units of the scene per unit of the sculpture. */
  readonly size: number;
  readonly view?: View;
  readonly motion?: Motion;
}

/** Larger pictures of a sculpture are rendered with this many pixels and enlarged, to save time. */
const MOST_PIXELS = 620_000;

export function place(
  scene: Scene,
  sculpture: Sculpture,
  { x, foot, depth, ground, size, view, grass, light = scene.light, motion = {} }: Placing,
): void {
  const { width, height } = scene;
  // The visible part of the scene in the sculpture's own units, seen from its foot and with y
  // upwards. Leaving out the margin, a foot of 600, a height of 720 and a size of 2 give a top of
  // 300 and a bottom of -60.
  const frame = {
    left: (-MARGIN - x) / size,
    right: (width + MARGIN - x) / size,
    top: (foot + MARGIN) / size,
    bottom: (foot - height - MARGIN) / size,
  };
  const cast = sculpture.photograph(
    light,
    depth,
    size * scene.scale,
    { ...view, frame },
    MOST_PIXELS,
  );
  const isDim = light.hour === "night" || light.hour === "dusk" || light.weather === "rain";
  // The figure and the glow of its lamps both go through here, so on water both end up behind in
  // the same way.
  const paint = (draw: (pen: Pen) => void, own: Motion) =>
    ground === "water" ? scene.paintBehind(depth, draw, own) : scene.paint(depth, draw, own);
  paint(
    (pen) => {
      pen.save();
      pen.translate(x, foot);
      pen.scale(size, size);
      // `cast.scale` is pixels per unit of the sculpture, so dividing by it gives the right size
      // even when fewer pixels were rendered than asked for.
      const [wide, high] = [cast.canvas.width / cast.scale, cast.canvas.height / cast.scale];
      const [left, top] = [-cast.x / cast.scale, -cast.y / cast.scale];
      if (ground === "land") {
        // Squashes the round shadow into a flat ellipse on the ground. It has to be undone below,
        // or the figure would be squashed too.
        pen.scale(1, 0.16);
        const shade = pen.createRadialGradient(0, 0, 0, 0, 0, cast.breadth * 0.62);
        const dark = mix(light.shade, "#101020", 0.6);
        shade.addColorStop(0, clear(dark, 0.6));
        shade.addColorStop(0.6, clear(dark, 0.35));
        shade.addColorStop(1, clear(dark, 0));
        pen.fillStyle = shade;
        dab(pen, 0, 0, cast.breadth, cast.breadth, 0);
        pen.scale(1, 1 / 0.16);
      }
      if (ground === "water") {
        pen.globalAlpha = 0.42;
        // Mirrors at the foot, which is the origin here, so a point 100 units up appears 80 units
        // below. The reflection comes first so that the figure covers it.
        pen.scale(1, -0.8);
        pen.drawImage(cast.canvas, left, top, wide, high);
        pen.scale(1, -1 / 0.8);
        pen.globalAlpha = 1;
      }
      pen.imageSmoothingQuality = "high";
      pen.drawImage(cast.canvas, left, top, wide, high);
      pen.restore();
    },
    ground === "water" ? { bob: [x, foot], ...motion } : motion,
  );
  if (grass && ground === "land") tuft(scene, x, foot, cast.breadth * size, grass, depth);
  // Lamps are painted separately because they are marked as shining. On water they get the same
  // bobbing point as the figure, to move along with it.
  if (isDim && cast.lamps.length > 0)
    paint(
      (pen) => {
        for (const lamp of cast.lamps)
          glow(pen, x + lamp.x * size, foot + lamp.y * size, lamp.radius * size, lamp.colour, 0.5);
      },
      { shines: true, ...(ground === "water" && { bob: [x, foot] as const }) },
    );
}

/** Draws part of a figure differently at some moments of a film, such as closed eyes when a person blinks. */
export function addMoment(
  scene: Scene,
  sculpture: Sculpture,
  { x, foot, depth, size, view, light = scene.light }: Placing,
  { bottom, top }: { readonly bottom: number; readonly top: number },
  isNow: (seconds: number) => boolean,
): void {
  // Photographs only a strip, 70 units to either side of the middle. This happens once, before the
  // film runs, so each moment costs just one drawing.
  const cast = sculpture.photograph(
    light,
    depth,
    size * scene.scale,
    { ...view, frame: { left: -70, right: 70, bottom, top } },
    MOST_PIXELS,
  );
  scene.animate(depth, (pen, seconds) => {
    // At other times nothing is drawn, and the figure painted earlier shows unchanged.
    if (!isNow(seconds)) return;
    const [wide, high] = [cast.canvas.width / cast.scale, cast.canvas.height / cast.scale];
    pen.drawImage(
      cast.canvas,
      x - (cast.x / cast.scale) * size,
      foot - (cast.y / cast.scale) * size,
      wide * size,
      high * size,
    );
  });
}

function tuft(
  scene: Scene,
  x: number,
  foot: number,
  breadth: number,
  colours: readonly string[],
  depth: number,
): void {
  const { dice } = scene;
  scene.paint(depth, (pen) => {
    for (let blade = 0; blade < breadth; blade++) {
      // The sum of two rolls favours the middle, so the grass is densest at the foot and thins out
      // up to 1.25 breadths away.
      const atX = x + (dice.roll() + dice.roll() - 1) * breadth * 1.25;
      const high = dice.between(14, 38);
      const y = foot + dice.between(2, 16);
      // Leaves out the first colour, so the list needs at least two.
      pen.strokeStyle = scene.tone(dice.pick(colours.slice(1)), depth, dice.between(0.3, 0.9));
      pen.lineWidth = 2.6;
      pen.beginPath();
      pen.moveTo(atX, y);
      // The bend lies straight above the root, so a blade rises upright and leans only towards its
      // tip.
      pen.quadraticCurveTo(atX, y - high * 0.6, atX + dice.between(-12, 12), y - high);
      pen.stroke();
    }
  });
}
