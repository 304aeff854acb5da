/*
 * Adds moving things to the air of a scene: lanterns, birds, rain, snow, petals or fireflies. The
 * exported functions choose from the brief what fits, and the others paint it. These roll the dice
 * once, before `scene.animate`, and then work out each position from the start values and the
 * seconds alone. A frame therefore doesn't depend on the frames before it, and rolling dice inside
 * the callbacks would make things jump about.
 */
import { createCanvas } from "@napi-rs/canvas";
import { dab, glow } from "./brushes";
import type { Brief, PlaceName } from "./Brief";
import { clear, mix } from "./colour";
import { skyLantern } from "./figures/things";
import { MARGIN, type Scene } from "./Scene";

/**
 * The fixed start values of one drop, flake, petal, firefly or lantern.
 */
interface Speck {
  readonly x: number;
  readonly y: number;
  /** From 0, far away, to 1, close by. */
  readonly near: number;
  /**
   * An angle in radians that sets each speck off at its own point of the swaying, so that they
   * don't move in step.
   */
  readonly turn: number;
}

/**
 * Squaring the roll makes distant specks the most common: 0.5 becomes 0.25. They are sorted from
 * far to near, so that close ones are painted over distant ones.
 */
function specks({ dice, width, height }: Scene, count: number): Speck[] {
  return Array.from({ length: count }, () => ({
    x: dice.between(-MARGIN, width + MARGIN),
    y: dice.between(-MARGIN, height + MARGIN),
    near: dice.roll() ** 2,
    turn: dice.between(0, Math.PI * 2),
  })).toSorted((a, b) => a.near - b.near);
}

/** Lets a coordinate that leaves on one side come in again on the other. */
const around = (value: number, length: number) =>
  ((((value + MARGIN) % (length + 2 * MARGIN)) + length + 2 * MARGIN) % (length + 2 * MARGIN)) -
  MARGIN;

/**
 * Words for sky lanterns, the Lantern Festival, lanterns in general and making a wish. `fillAir`
 * tests them too and leaves the air empty on a match.
 */
const LANTERNS = /天灯|孔明灯|元宵|灯笼|许愿/;

/** Call this before placing people, so that the lanterns are behind them. */
export function raiseLanterns(scene: Scene, { words, place, hour }: Brief): void {
  const isOutside = hour !== "day" && place !== "room" && place !== "backdrop";
  // 放天灯, releasing sky lanterns, is an explicit wish and counts at any hour and place. The looser
  // words need an outdoor scene that isn't in daylight.
  if (words.includes("放天灯") || (LANTERNS.test(words) && isOutside)) lanterns(scene);
}

const GREEN: readonly PlaceName[] = ["meadow", "forest", "lake", "bamboo", "canal"];

function flock(scene: Scene): void {
  const { dice, width, height, light } = scene;
  const [startX, startY, side] = [
    dice.between(0.15, 0.75) * width,
    height * dice.between(0.14, 0.32),
    dice.chance(0.5) ? 1 : -1,
  ];
  // The bird with index 3 leads and the others trail on both sides of it: index 1 flies 52 units
  // behind and 30 above, before the random offset. With more than seven birds, the lower wing is
  // the longer one.
  const birds = Array.from({ length: Math.round(dice.between(5, 11)) }, (_, index) => ({
    x: startX - side * Math.abs(index - 3) * 26 + dice.between(-8, 8),
    y: startY + (index - 3) * 15 + dice.between(-6, 6),
    size: dice.between(6, 12),
    beat: dice.between(0, 6),
  }));
  const colour = clear(mix(light.shade, "#1c1c30", 0.55), 0.7);
  scene.animate(0.1, (pen, seconds) => {
    pen.strokeStyle = colour;
    pen.lineCap = "round";
    for (const { x, y, size, beat } of birds) {
      // The lift stays between 0.05 and 0.65 of the size, so the wing tips never drop below the
      // body.
      const lift = size * (0.35 + 0.3 * Math.sin(beat + seconds * 5));
      // The flock flies on in one direction and, unlike the specks, doesn't come in again on the
      // other side.
      const atX = x + side * seconds * 16;
      pen.lineWidth = size * 0.17;
      pen.beginPath();
      pen.moveTo(atX - size, y - lift);
      pen.quadraticCurveTo(atX - size * 0.4, y - lift * 0.9, atX, y);
      pen.quadraticCurveTo(atX + size * 0.4, y - lift * 0.9, atX + size, y - lift);
      pen.stroke();
    }
  });
}

const OPEN_SKY: readonly PlaceName[] = [
  "sea",
  "lake",
  "meadow",
  "canal",
  "clouds",
  "skyline",
  "desert",
];

/** Call this before placing people, so that the birds are behind them. */
export function raiseBirds(scene: Scene, { place, hour, weather }: Brief): void {
  // The chance comes last, so the dice are only rolled when everything else fits.
  if (OPEN_SKY.includes(place) && hour !== "night" && weather === "clear" && scene.dice.chance(0.6))
    flock(scene);
}

/**
 * Picks at most one effect, so the order of the tests matters. Rain and snow come before the test
 * for desert, sea and clouds, and can fall there too.
 */
export function fillAir(scene: Scene, brief: Brief): void {
  const { place, weather, season, hour, words } = brief;
  if (place === "room" || place === "backdrop" || place === "undersea") return;
  // Also holds by day, when `raiseLanterns` may have declined the same words.
  if (place === "space" || LANTERNS.test(words)) return;
  if (weather === "rain") return rain(scene);
  if (weather === "snow") return snow(scene);
  // A summer night ends here in any case, with fireflies in green places and nothing elsewhere.
  if (hour === "night" && season === "summer")
    return GREEN.includes(place) ? fireflies(scene) : undefined;
  if (place === "desert" || place === "sea" || place === "clouds") return;
  if (season === "autumn") return petals(scene, ["#e8893a", "#c9502f", "#f4c04e"]);
  // Summer days and winter stay empty; whatever season is left gets pink petals.
  if (season !== "winter" && season !== "summer")
    return petals(scene, ["#f7b6c6", "#ffe3e8", "#f092aa"]);
}

function rain(scene: Scene): void {
  const { width, height, light } = scene;
  const drops = specks(scene, 420);
  const colour = mix(light.sky[3]!, "#ffffff", 0.45);
  scene.animate(0.9, (pen, seconds) => {
    pen.lineCap = "round";
    for (const { x, y, near } of drops) {
      // Close drops fall at up to 1800 units a second, distant ones at 900, which gives the rain
      // its depth.
      const fallen = seconds * (900 + near * 900);
      const length = 16 + near * 58;
      // The sideways drift of 0.12 per unit fallen matches the slant of the streak drawn below, so
      // drops move along their own line.
      const [atX, atY] = [around(x - fallen * 0.12, width), around(y + fallen, height)];
      pen.strokeStyle = clear(colour, 0.16 + near * 0.3);
      pen.lineWidth = 0.9 + near * 1.8;
      pen.beginPath();
      pen.moveTo(atX, atY);
      pen.lineTo(atX + length * 0.12, atY - length);
      pen.stroke();
    }
  });
}

function snow(scene: Scene): void {
  const { width, height } = scene;
  const flakes = specks(scene, 330);
  scene.animate(0.9, (pen, seconds) => {
    for (const { x, y, near, turn } of flakes) {
      const size = 1.6 + near * 9;
      const atX = around(x + Math.sin(seconds * 0.9 + turn) * 16 - seconds * 14, width);
      const atY = around(y + seconds * (34 + near * 90), height);
      // Close flakes are large, and at a lower opacity they hide less of the picture.
      pen.fillStyle = clear("#ffffff", near > 0.5 ? 0.5 : 0.85);
      dab(pen, atX, atY, size, size, 0);
    }
  });
}

function petals(scene: Scene, colours: readonly string[]): void {
  const { width, height } = scene;
  const falling = specks(scene, 46);
  // Toned once here, as the colours don't change from frame to frame.
  const tones = colours.map((colour) => scene.tone(colour, 0.95, 0.9));
  scene.animate(0.9, (pen, seconds) => {
    for (const [index, { x, y, near, turn }] of falling.entries()) {
      const size = 3.5 + near * 11;
      const spin = turn + seconds * 1.6;
      pen.fillStyle = clear(tones[index % tones.length]!, 0.9);
      // `spin` both turns a petal and changes its width between 0.25 and 0.65 of its size, so that
      // it seems to tumble.
      dab(
        pen,
        around(x - seconds * (22 + near * 40) + Math.sin(spin) * 12, width),
        around(y + seconds * (24 + near * 44), height),
        size,
        size * (0.25 + 0.4 * Math.abs(Math.sin(spin))),
        spin,
      );
    }
  });
}

function fireflies(scene: Scene): void {
  const { height } = scene;
  // Keeps only the fireflies in the lower part of the picture, so there are usually fewer than 70.
  const lights = specks(scene, 70).filter(({ y }) => y > height * 0.45);
  scene.animate(0.85, (pen, seconds) => {
    pen.globalCompositeOperation = "lighter";
    for (const { x, y, near, turn } of lights) {
      // Runs from 0 to 1, so each light goes out completely between its flashes.
      const strength = 0.5 + 0.5 * Math.sin(seconds * 1.8 + turn * 3);
      const [atX, atY] = [
        x + Math.sin(seconds * 0.6 + turn) * 22,
        y + Math.cos(seconds * 0.8 + turn) * 14,
      ];
      glow(pen, atX, atY, 14 + near * 30, "#d8f070", strength * 0.9);
      pen.fillStyle = clear("#fbffd0", strength);
      dab(pen, atX, atY, 1.6 + near * 2, 1.6 + near * 2, 0);
    }
    // Sets the mode back, so that later painting with this pen doesn't add up as light.
    pen.globalCompositeOperation = "source-over";
  });
}

function lanterns(scene: Scene): void {
  const { width, height, light, scale } = scene;
  const cast = skyLantern().photograph(light, 1, 2.2 * scale);
  // Three times the size of the lantern, which leaves room for its glow all round. Glow and
  // lantern are drawn once, and each flying lantern is a scaled copy of this stamp.
  const stamp = createCanvas(cast.canvas.width * 3, cast.canvas.height * 3);
  const pen = stamp.getContext("2d");
  glow(pen, stamp.width / 2, stamp.height / 2, stamp.width / 2, "#ff9a45", 0.65);
  pen.drawImage(cast.canvas, cast.canvas.width, cast.canvas.height);
  const flying = specks(scene, 58).filter(({ y }) => y < height * 0.72);
  scene.animate(0.5, (air, seconds) => {
    for (const { x, y, near, turn } of flying) {
      // Dividing by `scale` makes the size in the scene independent of the picture's resolution.
      const size = (stamp.width / scale) * (0.1 + near * 0.62);
      const atX = around(x + Math.sin(seconds * 0.5 + turn) * 9, width);
      // Lanterns rise, and those that leave at the top come in again near 0.72 of the height, the
      // limit that also holds for their start.
      const atY = around(y - seconds * (7 + near * 22), height * 0.72);
      air.globalAlpha = 0.6 + 0.4 * near;
      air.drawImage(stamp, atX - size / 2, atY - size / 2, size, size);
    }
    air.globalAlpha = 1;
  });
}
