/*
 * Paints landscape backdrops on a scene and tells the caller where figures can stand in them. A
 * place function settles a horizon, paints sky or coloured air, then adds layers whose depth grows
 * from near 0 at the back towards 1 in front, and returns a Spot with the foot height, the depth
 * and the kind of ground. Random choices come from the scene's shared dice. Ground lines are plain
 * functions of x, handed to several painters, so their random offsets are drawn once beforehand;
 * drawing inside them would tear trees and grass apart.
 */
import { dab, fade, glow, texture } from "../brushes";
import { clear, mix, rgbOf, soft } from "../colour";
import type { Brief } from "../Brief";
import { figureOf } from "../figures/catalogue";
import {
  below,
  drawPine,
  drawTree,
  leavesOf,
  type Line,
  paintMeadow,
  paintMist,
  paintMountains,
} from "../land";
import { MARGIN, type Scene } from "../Scene";
import { paintClouds, paintDisc, paintSky } from "../sky";
import type { Spot } from "../stage";
import { paintWater } from "../water";

/**
 * Each season runs from the darkest to the palest of four tones. The meadow builds its flower
 * colours in the same order, so a reordered row would no longer match them.
 */
export const GRASS = {
  spring: ["#2c5a3f", "#4f8f4a", "#93bd58", "#d8e28c"],
  summer: ["#1f4a3c", "#357a48", "#6fa350", "#c0d074"],
  autumn: ["#5f4a2c", "#9a7434", "#d0a04a", "#f2d488"],
  winter: ["#8fa6bd", "#c4d3e0", "#e8eff5", "#ffffff"],
} as const;

/**
 * Rows are tried from the top and the first match wins, so words naming both lavender and roses
 * give lavender. The three shades run from strong to pale and are read by index. Keep the patterns
 * free of the g flag, since test() would then remember its position between calls.
 */
const FLOWERS: readonly (readonly [RegExp, readonly string[]])[] = [
  [/薰衣草|紫/, ["#8a63c0", "#a884da", "#cdb2ee"]],
  [/油菜|向日葵|黄花/, ["#f0c232", "#f8dc5c", "#fff0a0"]],
  [/玫瑰|红花|罂粟/, ["#d63a3a", "#ee6a55", "#ffa08a"]],
  [/郁金香|樱|粉|桃/, ["#ee8fa8", "#f8bccb", "#fff0f2"]],
];

/**
 * The lookup has no fallback, so a further hour of light needs its own entry here.
 */
export const discOf = (scene: Scene): number =>
  ({ dawn: 52, day: 28, dusk: 62, night: 50 })[scene.light.hour];

/**
 * Backdrop shared by the places that show open sky. It belongs before the other layers of a place,
 * and the horizon passed in should be the one the land or water then uses.
 */
export function sky(scene: Scene, horizon: number, cloudCount = 3): void {
  paintSky(scene, horizon);
  // By day, dawn and dusk the disc needs clear weather; at night it is painted in any weather.
  if (scene.light.weather === "clear" || scene.light.hour === "night")
    paintDisc(scene, discOf(scene));
  // A count of 0 skips the clouds and also the two dice draws for their level and size. The desert
  // relies on this for a bare sky.
  if (cloudCount)
    paintClouds(
      scene,
      0.06,
      horizon - scene.dice.between(90, 190),
      cloudCount,
      scene.dice.between(80, 150),
    );
}

/** Mountains around a lake, seen from the grass on its shore. */
export function lake(scene: Scene, { season, words }: Brief): Spot {
  const { dice, height, width } = scene;
  const horizon = height * dice.between(0.5, 0.6);
  // Both mountain ranges put their foot 8 pixels under this horizon, so the water painted from the
  // horizon down covers their lower edge.
  sky(scene, horizon);
  const isWinter = season === "winter";
  // The far range has snow in winter and by a coin toss in other seasons. The nearer one has it in
  // winter only, so it can stay green beneath white peaks.
  paintMountains(scene, {
    depth: 0.12,
    foot: horizon + 8,
    rise: height * dice.between(0.2, 0.3),
    colour: "#6d84a8",
    roughness: 0.9,
    snow: isWinter || dice.chance(0.5),
  });
  paintMountains(scene, {
    depth: 0.26,
    foot: horizon + 8,
    rise: height * dice.between(0.1, 0.17),
    colour: isWinter ? "#93a8b8" : "#4f7a70",
    roughness: dice.between(0.1, 0.6),
    snow: isWinter,
  });
  paintWater(scene, horizon, "#2f7f95");
  if (/荷|莲/.test(words)) paintLotus(scene, horizon);
  // One toss tilts the shore and also picks the side for the trees, so they stand on the higher
  // bank. With side 1 the line at the right edge is 4.5% of the height further up than in the
  // middle, and the trees spread from 0.72 to 1.06 of the width.
  const side = dice.chance(0.5) ? 1 : -1;
  const start = dice.between(0, 9);
  const shore: Line = (x) =>
    scene.low(0.87) - side * (x / width - 0.5) * height * 0.09 + 12 * Math.sin(x / 130 + start);
  // Comes before the meadow because the trunks reach 14 pixels below the shore line, and the grass
  // then hides their ends.
  trees(scene, season, 0.62, shore, side > 0 ? [0.72, 1.06] : [-0.06, 0.28], 3, 0.46);
  paintMeadow(
    scene,
    0.75,
    shore,
    GRASS[season],
    isWinter ? undefined : ["#ffffff", "#ffd9e0", "#ffe08a"],
  );
  // Two standing places: the main one on the grass, and one in the water a little over halfway
  // from the horizon to the shore. With the horizon at 500 and low(0.87) at 870, the water foot is
  // 500 + 370 * 0.55 = 703.5.
  return {
    foot: scene.low(0.925),
    depth: 0.8,
    ground: "land",
    grass: GRASS[season],
    water: { foot: horizon + (scene.low(0.87) - horizon) * 0.55, depth: 0.55 },
  };
}

/** Leaves on the water, and flowers above them. */
function paintLotus(scene: Scene, horizon: number): void {
  const { dice, width, height } = scene;
  // The share says how near a plant is, from 0.12 far out to 1 close by. Sorting by it paints the
  // far plants first, so nearer leaves overlap them. The 40 pixels beyond either side let leaves
  // be cut by the picture's edge.
  const plants = Array.from({ length: 60 }, () => ({
    x: dice.between(-40, width + 40),
    share: 0.12 + 0.88 * dice.roll(),
  })).toSorted((a, b) => a.share - b.share);
  scene.paint(
    0.56,
    (pen) => {
      for (const { x, share } of plants) {
        // Position and size grow from the same share, which gives the perspective. A share of 0.5
        // lies 16% of the height below the horizon with size 41; the farthest possible plant has
        // size 17.4.
        const y = horizon + share * height * 0.32;
        const size = 10 + share * 62;
        pen.fillStyle = fade(pen, y - size * 0.3, y + size * 0.3, [
          [0, scene.tone("#8cc48a", 0.7, 1)],
          [1, scene.tone("#2f6a50", 0.7, 0.2)],
        ]);
        dab(pen, x, y, size, size * 0.3, 0);
        // Plants that fail this toss remain a bare leaf without stem or flower.
        if (!dice.chance(0.45)) continue;
        const stem = size * dice.between(0.6, 1.3);
        pen.strokeStyle = scene.tone("#4a8a58", 0.7, 0.5);
        pen.lineWidth = size * 0.05;
        pen.beginPath();
        pen.moveTo(x, y);
        pen.lineTo(x + size * 0.1, y - stem);
        pen.stroke();
        // Petals go from the outermost inwards, so the upright middle one ends on top. Brightness
        // follows the same order, from 0.59 outside to 0.95 in the middle. The remainder is -1 for
        // negative odd numbers, which still counts as true, so both sides get the same alternating
        // pink.
        for (const petal of [-3, 3, -2, 2, -1, 1, 0]) {
          pen.fillStyle = scene.tone(
            petal % 2 ? "#f6a8bc" : "#ffdbe2",
            0.75,
            0.95 - Math.abs(petal) * 0.12,
          );
          const lean = petal * 0.34;
          dab(
            pen,
            x + size * 0.1 + Math.sin(lean) * size * 0.2,
            y - stem - Math.cos(lean) * size * 0.17,
            size * 0.1,
            size * 0.27,
            lean,
          );
        }
      }
    },
    { bob: [width / 2, horizon] },
  );
}

/**
 * Plants a group of trees along a ground line, between two shares of the width. A range may go
 * past 0 or 1 to let trees stand partly outside the picture. Call it before painting the grass on
 * the same line, which covers the trunk ends.
 */
export function trees(
  scene: Scene,
  season: Brief["season"],
  depth: number,
  line: Line,
  [from, to]: readonly [number, number],
  count: number,
  size: number,
): void {
  const { dice, width, height } = scene;
  const leaves = leavesOf(scene, season);
  scene.paint(
    depth,
    (pen) => {
      // Height is limited by the width too, so trees don't outgrow a tall narrow picture. At 1000
      // by 2000 with size 0.46 the base is 1300, giving trees of about 389 to 598 pixels. The
      // smaller ones are painted first and the tallest ends up in front.
      const places = Array.from({ length: count }, () => ({
        x: width * dice.between(from, to),
        high: Math.min(height, width * 1.3) * size * dice.between(0.65, 1),
      })).toSorted((a, b) => a.high - b.high);
      for (const { x, high } of places)
        if (season === "winter") drawPine(pen, scene, x, line(x) + 14, high, depth, true);
        else drawTree(pen, scene, x, line(x) + 14, high, depth, leaves);
    },
    { sway: height },
  );
}

/** The open sea, with islands far away and sand or rocks in front. */
export function sea(scene: Scene): Spot {
  const { dice, height, width, noise } = scene;
  const horizon = height * dice.between(0.48, 0.58);
  sky(scene, horizon, 4);
  if (dice.chance(0.6))
    paintMountains(scene, {
      depth: 0.15,
      foot: horizon + 3,
      rise: height * 0.07,
      colour: "#5f7f9a",
      roughness: 0.4,
    });
  paintWater(scene, horizon, "#1f7f9f", { roughness: 0.75 });
  const start = dice.between(0, 9);
  // The waterline waves by 26 pixels and drops 70 from the left edge to the right.
  const beach: Line = (x) =>
    scene.low(0.85) + Math.sin(x / 210 + start) * 26 + (x / width - 0.5) * 70;
  const [dark, pale] = [
    rgbOf(scene.tone("#d1a878", 0.8, 0.2)),
    rgbOf(scene.tone("#fbe6bf", 0.8, 0.95)),
  ];
  // The foam is filled first and the sand over it, so only a strip 8 to 18 pixels wide stays
  // visible above the beach line.
  scene.paint(0.75, (pen) => {
    pen.fillStyle = clear(mix(scene.light.sun, "#ffffff", 0.5), 0.55);
    below(pen, scene, (x) => beach(x) - 13 - 5 * Math.sin(x / 34));
    pen.fillStyle = scene.tone("#e9c895", 0.8, 0.6);
    below(pen, scene, beach);
    pen.save();
    // Keeps the grain on pixels this layer has already painted. The foam counts among them, so the
    // alpha further down has to spare it. The mode must be undone by restore, or later strokes on
    // this pen would be clipped as well.
    pen.globalCompositeOperation = "source-atop";
    texture(
      pen,
      { x: -MARGIN, y: height * 0.65, width: width + 2 * MARGIN, height: height * 0.35 + MARGIN },
      0.6,
      (x, y, out, at) => {
        const wet = soft(46, 4, y - beach(x));
        // Wetness pulls the sand towards the dark tone. With noise at 0.5, dry sand gets 0.75 -
        // 0.25 = 0.5 and fully wet sand 0.05. The clamp keeps the blend between the two tones.
        const share = Math.min(
          1,
          Math.max(0, noise.layered(x / 120, y / 24, 5) * 1.5 - 0.25 - wet * 0.45),
        );
        for (let channel = 0; channel < 3; channel++)
          out[at + channel] = dark[channel]! + (pale[channel]! - dark[channel]!) * share;
        // Transparent on and above the beach line, which leaves the foam strip uncovered.
        out[at + 3] = y > beach(x) ? 255 : 0;
      },
    );
    pen.restore();
  });
  return {
    foot: scene.low(0.935),
    depth: 0.82,
    ground: "land",
    water: { foot: horizon + (scene.low(0.85) - horizon) * 0.6, depth: 0.6 },
  };
}

/** Fields that roll towards the hills. */
export function meadow(scene: Scene, { season, words }: Brief): Spot {
  const { dice, height } = scene;
  const horizon = height * dice.between(0.5, 0.6);
  sky(scene, horizon, 4);
  paintMountains(scene, {
    depth: 0.16,
    foot: horizon + 30,
    rise: height * 0.2,
    colour: "#6d84a8",
    roughness: 0.6,
    snow: season === "winter",
  });
  // Stays undefined when the words name no listed flower, and the season's grass then supplies the
  // ground colours. A listed flower overrides the season, even winter.
  const flowers = FLOWERS.find(([named]) => named.test(words))?.[1];
  // A bare 花 also makes a flower field, but with mixed blossoms over the season's own grass.
  const isField = flowers !== undefined || /花/.test(words);
  // Replaces the grass with four tones in the order of GRASS: two darkened by green for the
  // ground, then the flower's middle and pale shades.
  const colours = flowers
    ? [
        mix(flowers[0]!, "#20402c", 0.62),
        mix(flowers[0]!, "#3f6a3c", 0.3),
        flowers[1]!,
        flowers[2]!,
      ]
    : GRASS[season];
  // Three ridges from far to near, each starting lower and covering the foot of the one before.
  // Their main swell grows from 24 to about 41 pixels while its length shrinks. The two far ridges
  // get trees, 4 then 3; the near one stays open for the figures.
  for (const [index, depth] of [0.32, 0.5, 0.78].entries()) {
    const start = dice.between(0, 99);
    const level = horizon + [0, 0.07, 0.17][index]! * height;
    const line: Line = (x) =>
      level +
      (40 + index * 14) * Math.sin(x / (330 - index * 40) + start) * 0.6 +
      8 * Math.sin(x / 70 + start);
    if (index < 2) trees(scene, season, depth, line, [-0.05, 1.05], 4 - index, 0.12 + index * 0.15);
    paintMeadow(
      scene,
      depth,
      line,
      colours,
      isField
        ? (flowers ?? ["#ffffff", "#f6a5b5", "#ffd86a", "#b79be0"])
        : season === "winter"
          ? undefined
          : ["#ffffff", "#ffe08a"],
    );
  }
  return { foot: scene.low(0.9), depth: 0.82, ground: "land", grass: colours };
}

/** Between old trees, where the light falls in stripes. */
export function forest(scene: Scene, { season }: Brief): Spot {
  const { dice, height, width, light } = scene;
  const horizon = height * 0.66;
  // 1 when the light enters from the left, otherwise -1. It turns both the bright side of the
  // trunks and the slant of the beams, so the two agree.
  const side = light.from.x < 0.5 ? 1 : -1;
  const green = season === "autumn" ? "#c9823c" : season === "winter" ? "#b9cbd6" : "#6aa06a";
  const air = mix(light.haze, scene.tone(green, 0.9, 0.7), 0.45);
  scene.paint(0, (pen) => {
    pen.fillStyle = fade(pen, 0, height, [
      [0, mix(air, light.shade, 0.55)],
      [0.55, mix(air, light.sun, 0.6)],
      [1, air],
    ]);
    pen.fillRect(-MARGIN, -MARGIN, width + 2 * MARGIN, height + 2 * MARGIN);
    glow(pen, light.from.x * width, height * 0.3, height * 0.6, light.sun, 0.8);
  });
  const leaves = leavesOf(scene, season);
  for (const [index, depth] of [0.2, 0.36, 0.54, 0.74].entries()) {
    const thickness = [13, 24, 42, 72][index]!;
    // The offsets are pixels for a picture 1330 high and scale with the real height. At 665 the
    // nearest row stands 95 below the horizon instead of 190.
    const foot = horizon + [6, 40, 95, 190][index]! * (height / 1330);
    const isNear = index === 3;
    scene.paint(depth, (pen) => {
      const count = [15, 9, 5, 2][index]!;
      for (let tree = 0; tree < count; tree++) {
        // The nearest row is just two trunks, one at each edge, framing a free middle. Farther
        // rows give each tree its own slot: of 5 trees, number 2 lands between 0.42 and 0.58 of
        // the width, so they scatter without clumping.
        const x = isNear
          ? tree
            ? width * dice.between(0.94, 1.04)
            : width * dice.between(-0.04, 0.06)
          : ((tree + dice.between(0.1, 0.9)) / count) * width;
        const lean = dice.between(-40, 40);
        const wide = thickness * dice.between(0.7, 1.25);
        const bark = pen.createLinearGradient(x - wide, 0, x + wide, 0);
        const tones = [
          scene.tone("#3a2d30", depth, 0),
          scene.tone("#5d4a44", depth, 0.4),
          scene.tone("#b39276", depth, 1),
        ];
        // The tones run from dark to bright, so they are reversed when the light comes from the
        // left, putting the bright one at the left edge.
        for (const [at, tone] of (side > 0 ? tones.toReversed() : tones).entries())
          bark.addColorStop(at / 2, tone);
        pen.fillStyle = bark;
        pen.beginPath();
        pen.moveTo(x - wide * 1.6, foot + 12);
        pen.quadraticCurveTo(x - wide * 0.7, foot - 60, x - wide * 0.6 + lean, -MARGIN);
        pen.lineTo(x + wide * 0.6 + lean, -MARGIN);
        pen.quadraticCurveTo(x + wide * 0.7, foot - 60, x + wide * 1.6, foot + 12);
        pen.fill();
        // Bark marks follow the trunk's lean, shifted fully at the top of the picture and not at
        // all at the foot. Wider trunks get more of them.
        for (let mark = 0; mark < wide * 1.2; mark++) {
          const y = dice.between(0, foot);
          pen.fillStyle = clear(scene.tone("#2b2126", depth, 0), 0.3);
          dab(
            pen,
            x + lean * (1 - y / foot) + dice.between(-0.5, 0.5) * wide,
            y,
            wide * 0.05,
            dice.between(6, 30),
            0,
          );
        }
      }
      // Painted after the trunks in the same layer, so the leaves hide where they leave the
      // picture. Nearer layers hang less far down, which keeps the view open.
      canopy(pen, scene, depth, leaves, isNear ? 0.1 : 0.2 - index * 0.03);
    });
    const start = dice.between(0, 9);
    if (index < 3) paintMist(scene, depth + 0.02, foot - 20, 130, 0.7);
    paintMeadow(
      scene,
      depth + 0.03,
      (x) => foot + 14 * Math.sin(x / 120 + start),
      GRASS[season],
      isNear ? ["#ffffff", "#f9b7a0"] : undefined,
    );
  }
  scene.paint(
    0.6,
    (pen) => {
      // Each beam is four times as wide at the bottom as at the top and slants away from the
      // light. Its colour fades out at 0.9 of the height, just before the shape ends at 0.92, so
      // no hard edge shows.
      for (let beam = 0; beam < 6; beam++) {
        const x = light.from.x * width + dice.between(-0.35, 0.35) * width;
        const wide = dice.between(14, 60);
        pen.fillStyle = fade(pen, 0, height * 0.9, [
          [0, clear(light.sun, 0.2)],
          [0.7, clear(light.sun, 0.07)],
          [1, clear(light.sun, 0)],
        ]);
        pen.beginPath();
        pen.moveTo(x, -MARGIN);
        pen.lineTo(x + wide, -MARGIN);
        pen.lineTo(x + wide * 3 + side * height * 0.34, height * 0.92);
        pen.lineTo(x - wide + side * height * 0.34, height * 0.92);
        pen.fill();
      }
    },
    { shines: true },
  );
  return { foot: scene.low(0.91), depth: 0.85, ground: "land", grass: GRASS[season] };
}

/**
 * Fills the top of a forest layer with leaf dabs. Nearer layers use fewer but larger ones: about
 * 2340 at depth 0.2 and 936 at 0.74.
 */
function canopy(
  pen: Parameters<typeof dab>[0],
  scene: Scene,
  depth: number,
  leaves: readonly string[],
  reach: number,
): void {
  const { dice, width, height } = scene;
  const size = 5 + depth * 15;
  for (let index = 0; index < 2600 * (1.1 - depth); index++) {
    const x = dice.between(-MARGIN, width + MARGIN);
    // The lower hem hangs deeper towards the sides, by a factor of 0.55 in the middle and 1 at the
    // edges before noise. Depth picks a different row of the noise, so the layers don't repeat one
    // outline.
    const edge =
      height *
      reach *
      (0.55 + 0.9 * Math.abs(x / width - 0.5) + 0.5 * scene.noise.at(x / 90, depth * 40));
    // The power below 1 pushes leaves towards the hem: a roll of 0.5 gives 0.57 of the way down.
    const y = dice.roll() ** 0.8 * edge - MARGIN * 0.5;
    pen.fillStyle = scene.tone(dice.pick(leaves), depth, dice.between(0, 0.9) * (y / edge));
    dab(pen, x, y, size * dice.between(0.6, 1.3), size * 0.5, dice.between(0, 3));
  }
}

/** A path through bamboo. */
export function bamboo(scene: Scene, { season }: Brief): Spot {
  const { dice, height, width, light } = scene;
  const isWinter = season === "winter";
  const air = mix(scene.tone("#a9cf8a", 0.9, 0.9), light.haze, 0.35);
  scene.paint(0, (pen) => {
    pen.fillStyle = fade(pen, 0, height, [
      [0, mix(air, light.shade, 0.35)],
      [0.5, mix(air, "#ffffff", light.hour === "night" ? 0 : 0.55)],
      [1, air],
    ]);
    pen.fillRect(-MARGIN, -MARGIN, width + 2 * MARGIN, height + 2 * MARGIN);
    glow(pen, width / 2, height * 0.42, height * 0.5, light.sun, 0.7);
  });
  for (const [index, depth] of [0.14, 0.3, 0.48, 0.68].entries()) {
    const foot = height * [0.66, 0.7, 0.76, 0.86][index]!;
    const thick = [5, 9, 15, 27][index]!;
    // Half the width of the path, as a share of the picture. It widens from 0.04 far off to 0.3
    // close by, so the nearest stalks keep outside the middle 60%.
    const gap = [0.04, 0.1, 0.18, 0.3][index]!;
    scene.paint(
      depth,
      (pen) => {
        const count = [60, 34, 20, 9][index]!;
        for (let stalk = 0; stalk < count; stalk++) {
          const out = gap + dice.roll() * (0.56 - gap);
          const x = width * (0.5 + (dice.chance(0.5) ? out : -out));
          // Stalks bend over the path: one 300 pixels right of the middle leans 18 to the left,
          // give or take 16.
          const lean = (x - width / 2) * -0.06 + dice.between(-16, 16);
          const tone = (lit: number) =>
            scene.tone(dice.pick(["#5f9a4f", "#6fab55", "#8dbb5c"]), depth, lit);
          // Drawn once per stalk, because each call of tone picks a new green. Calling it inside
          // the loop below would change the colour from joint to joint.
          const [dark, mid, bright] = [tone(0), tone(0.5), tone(1)];
          const joint = thick * dice.between(6, 8);
          // Builds the stalk upwards from the foot, one joint at a time, until it is past the top
          // margin. The step has to stay above zero for the loop to end.
          for (let y = foot; y > -MARGIN - joint; y -= joint) {
            const shift = lean * (1 - y / foot);
            const skin = pen.createLinearGradient(
              x + shift - thick / 2,
              0,
              x + shift + thick / 2,
              0,
            );
            for (const [at, colour] of [
              [0, dark],
              [0.35, bright],
              [0.6, mid],
              [1, dark],
            ] as const)
              skin.addColorStop(at, colour);
            pen.fillStyle = skin;
            pen.fillRect(x + shift - thick / 2, y - joint + 2, thick, joint - 2.5);
            pen.fillStyle = bright;
            pen.fillRect(
              x + shift - thick * 0.56,
              y - joint,
              thick * 1.12,
              Math.max(1.4, thick * 0.12),
            );
          }
        }
        const leaf = 9 + depth * 34;
        for (let spray = 0; spray < 420 * (1.1 - depth); spray++) {
          const x = dice.between(-MARGIN, width + MARGIN);
          // The power above 1 crowds the sprays near the top. They can hang to 0.34 of the height
          // over the path and 0.59 at the sides, which forms an arch.
          const y = height * dice.roll() ** 1.8 * (0.34 + 0.5 * Math.abs(x / width - 0.5));
          for (let blade = 0; blade < 5; blade++) {
            // In winter the last two of the five blades turn snowy, and being painted last they
            // lie on top.
            pen.fillStyle = scene.tone(
              isWinter && blade > 2 ? "#f4f8fb" : dice.pick(["#3f7f45", "#6fae52", "#a6cc62"]),
              depth,
              dice.between(0.1, 1),
            );
            const angle = dice.between(0.2, 2.9);
            dab(
              pen,
              x + Math.cos(angle) * leaf * 0.8,
              y + Math.sin(angle) * leaf * 0.8,
              leaf,
              leaf * 0.13,
              angle,
            );
          }
        }
      },
      { sway: foot },
    );
    if (index < 3) paintMist(scene, depth + 0.02, foot, 120, 0.6);
    const start = dice.between(0, 9);
    paintMeadow(
      scene,
      depth + 0.03,
      (x) => foot + 12 * Math.sin(x / 150 + start) - 30 * depth * Math.abs(x / width - 0.5),
      GRASS[season],
    );
  }
  return { foot: scene.low(0.93), depth: 0.8, ground: "land", grass: GRASS[season] };
}

/** Dunes with sharp crests. */
export function desert(scene: Scene): Spot {
  const { dice, height, width, light, noise } = scene;
  const horizon = height * dice.between(0.46, 0.56);
  sky(scene, horizon, 0);
  paintMountains(scene, {
    depth: 0.12,
    foot: horizon + 20,
    rise: height * 0.1,
    colour: "#b08a78",
    roughness: 0.7,
  });
  const side = light.from.x < 0.5 ? 1 : -1;
  for (const [index, depth] of [0.28, 0.44, 0.6, 0.8].entries()) {
    const level = horizon + [0.02, 0.09, 0.19, 0.34][index]! * height;
    const breadth = width * [0.34, 0.5, 0.75, 1.2][index]!;
    const start = dice.between(0, 99);
    // Gives the dune height at x, from 0 to the dune's peak, and whether x is on its steep side.
    // With breadth 500, start 0 and light from the left, x = 670 is 0.34 into dune 1, halfway up
    // the gentle slope, so high is 0.31 of the peak. Both slopes give the full peak at 0.68 and
    // zero at the ends, so dunes of different height join without a step.
    const wave = (x: number) => {
      const at = x / breadth + start;
      const [whole, share] = [Math.floor(at), at - Math.floor(at)];
      const peak = 0.35 + 0.65 * noise.at(whole * 7.3, 5);
      const rise = side > 0 ? share : 1 - share;
      return {
        high: peak * (rise < 0.68 ? (rise / 0.68) ** 1.7 : 1 - ((rise - 0.68) / 0.32) ** 0.8),
        isLee: rise > 0.68,
      };
    };
    const crest: Line = (x) => level - wave(x).high * height * (0.05 + index * 0.022);
    // Worked out once per layer, since the texture callback needs them for every pixel.
    const [shade, mid, sun] = [0.02, 0.55, 1].map((lit) =>
      rgbOf(scene.tone("#eab676", depth, lit)),
    );
    scene.paint(depth, (pen) => {
      pen.fillStyle = scene.tone("#eab676", depth, 0.6);
      below(pen, scene, crest, 2);
      pen.save();
      pen.globalCompositeOperation = "source-atop";
      // The area starts 14% of the height above the level, which clears the tallest crest of 11.6%
      // at full peak, and ends at the bottom margin.
      texture(
        pen,
        {
          x: -MARGIN,
          y: level - height * 0.14,
          width: width + 2 * MARGIN,
          height: height + MARGIN - level + height * 0.14,
        },
        0.6,
        (x, y, out, at) => {
          // Pixels below the crest; negative above it, where source-atop keeps the opaque texture
          // from showing.
          const down = y - crest(x);
          // The lee side of the crest lies in the shade, along an S that runs down the dune.
          const edge = wave(x - side * down * 0.9 - Math.sin(down / 60) * 14).isLee;
          // Ripples follow the crest, bent by noise. Nearer dunes have wider ones, about 23 pixels
          // apart against 15 in the farthest layer.
          const ripple =
            Math.sin(down * (0.5 - depth * 0.28) + x * 0.02 + noise.at(x / 50, y / 30) * 7) * 0.09;
          const lit = Math.max(
            0,
            Math.min(
              1,
              (edge ? 0.16 : 0.82) +
                ripple +
                (noise.layered(x / 200, y / 90, 3) - 0.5) * 0.4 -
                down / (height * 1.2),
            ),
          );
          // A ramp in two halves that meet at the middle tone: 0.25 is halfway from shade to
          // middle, 0.75 halfway from middle to sun.
          const [from, to, share] = lit < 0.5 ? [shade!, mid!, lit * 2] : [mid!, sun!, lit * 2 - 1];
          for (let channel = 0; channel < 3; channel++)
            out[at + channel] = from[channel]! + (to[channel]! - from[channel]!) * share;
          out[at + 3] = 255;
        },
      );
      pen.restore();
    });
  }
  return { foot: scene.low(0.88), depth: 0.84, ground: "land" };
}

/** High above a sea of clouds. */
export function clouds(scene: Scene, { figures, season }: Brief): Spot {
  const { dice, height, light } = scene;
  const horizon = height * 0.62;
  sky(scene, horizon, 2);
  paintMountains(scene, {
    depth: 0.18,
    foot: horizon + 70,
    rise: height * 0.2,
    colour: "#6d84a8",
    roughness: 1,
    snow: true,
  });
  // Each bank of clouds is followed by a veil that starts clear slightly above it and thickens
  // downwards, so the bank sinks into haze before the next is painted.
  for (const [index, depth] of [0.2, 0.34, 0.5, 0.7].entries()) {
    paintClouds(scene, depth, horizon + height * (0.07 + index * 0.1), 6 - index, 120 + index * 55);
    scene.paint(depth, (pen) => {
      const y = horizon + height * (0.05 + index * 0.1);
      const colour = mix(light.sky[3]!, light.haze, 0.5);
      pen.fillStyle = fade(pen, y, y + height * 0.16, [
        [0, clear(colour, 0)],
        [1, clear(colour, 0.85)],
      ]);
      pen.fillRect(-MARGIN, y, scene.width + 2 * MARGIN, height);
    });
  }
  // A figure that needs land gets a cliff top to stand on. A train alone doesn't count, so it
  // stays in the air, as does a brief without figures.
  if (figures.some((kind) => figureOf(kind).ground === "land" && kind !== "train")) {
    const side = dice.chance(0.5) ? 1 : -1;
    // The edge falls away on one side of 0.55 of the width; with side 1 it is about 21% of the
    // height lower at the right border. The max has to come before the power, since a negative
    // number to the power 1.5 is NaN.
    const cliff: Line = (x) =>
      scene.low(0.86) +
      Math.max(0, side * (x / scene.width - 0.55)) ** 1.5 * height * 0.7 +
      9 * Math.sin(x / 60);
    paintMeadow(scene, 0.78, cliff, GRASS[season], ["#ffffff", "#ffe08a"]);
    return { foot: scene.low(0.92), depth: 0.82, ground: "land", grass: GRASS[season] };
  }
  paintClouds(scene, 0.85, height * 1.06, 4, 230);
  // Depth 0.45 puts airborne figures between the second and third cloud banks, at 0.34 and 0.5.
  return { foot: height * dice.between(0.56, 0.62), depth: 0.45, ground: "air" };
}
