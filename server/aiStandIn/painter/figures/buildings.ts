/*
 * Models buildings from blocks, drums, rods and roofs, standing on y 0 with the front towards z.
 * Blocks are given by their centre and half their size, so tops and fronts are found by adding the
 * two. Where `isLit` is given, it changes the material of windows or lanterns and also adds lamps,
 * and the two have to stay at matching places. Colours come from the dice in a fixed order, so a
 * new draw in between changes what follows.
 */
import type { Dice } from "../../../media/Dice";
import { mixRgb, rgbOf, soft } from "../colour";
import { type Material, Sculpture } from "../Sculpture";
import { ball, block, drum, gable, houseBody, rod, roof, turned } from "../solids";

const LIT = { colour: "#ffd27a", glow: 1 };
const GLASS = { colour: "#9fc3d6", gloss: 1 };

/** Rows of tiles that run down the roof, on all four sides if `isHipped`. */
function tiles(colour: string, width: number, isHipped = false): Material {
  const [own, dark] = [rgbOf(colour), mixRgb(rgbOf(colour), [20, 16, 30], 0.4)];
  return {
    // One wave for each row: with a width of 9, x 2.25 keeps the plain colour and x 6.75 goes 0.75
    // of the way to the dark one. On a hipped roof the slopes that face sideways count along z, or
    // their rows would run across instead of down.
    colour: (x, _y, z) =>
      mixRgb(
        own,
        dark,
        0.75 *
          soft(
            0.35,
            -0.2,
            Math.sin((isHipped && Math.abs(x) > Math.abs(z) ? z : x) * (6.28 / width)),
          ),
      ),
  };
}

export function house(dice: Dice, isLit: boolean, words = ""): Sculpture {
  // Red wins over blue. A cover named in the words takes no draw, so the wall then gets the first
  // one.
  const cover = /红/.test(words)
    ? "#c8473a"
    : /蓝/.test(words)
      ? "#3f73a8"
      : dice.pick(["#c8503e", "#3f5f86", "#7a5a4c", "#4f7f74", "#d08a3c"]);
  const wall = dice.pick(["#fbf1df", "#f2d9b8", "#e9e4d8", "#f6e3e0"]);
  const pane = isLit ? LIT : GLASS;
  const sculpture = new Sculpture()
    .add(wall, houseBody([0, 0, 0], 78, 78, 56, 62))
    .add(tiles(cover, 9), gable([0, 74, 0], 92, 70, 76, 4))
    .add("#8c4b3c", block([38, 148, -12], [11, 28, 11], 1))
    .add("#f4ead8", block([38, 176, -12], [14, 4, 14], 1))
    .add("#7a4a34", block([8, 27, 56], [15, 27, 3], 1))
    .add({ colour: "#f0c65a", gloss: 1 }, ball([17, 26, 60], 2))
    .add("#c9bda8", block([8, 3, 66], [22, 3, 12], 1));
  // Each window is built in layers from the wall outwards: the frame ends at z 58, the pane at
  // 59.6 and the bars at 60.9. Each layer has to end further out than the one before to be seen.
  for (const x of [-44, 48])
    sculpture
      .add("#fffaf0", block([x, 44, 55], [18, 17, 3], 1))
      .add(pane, block([x, 44, 57], [14, 13, 2.6]))
      .add("#fffaf0", block([x, 44, 59.5], [1.4, 14, 1.4]))
      .add("#fffaf0", block([x, 44, 59.5], [15, 1.4, 1.4]))
      .add("#7fa35c", block([x, 25, 61], [17, 4, 5], 2))
      .add("#e2685c", ball([x - 8, 31, 62], 4.5))
      .add("#f6d06a", ball([x + 6, 31, 62], 4.5));
  sculpture
    .add("#fffaf0", block([78, 88, 0], [2, 14, 14], 1))
    .add(pane, block([79.5, 88, 0], [2, 10.5, 10.5]));
  // Only the two front windows get a lamp, just before their panes; the one at the side merely
  // glows.
  if (isLit) sculpture.lamp([-44, 44, 60], 130).lamp([48, 44, 60], 130);
  return sculpture;
}

/**
 * Stacks `floors` storeys on a base whose top is at y 20. Each is 0.17 narrower than the one below
 * and 82 higher. The fifth still has walls, with a half depth of 15.36 - 8 = 7.36, but a sixth
 * would come out below zero.
 */
export function temple(dice: Dice, floors: number, isLit: boolean): Sculpture {
  const cover = tiles(dice.pick(["#3f5a6a", "#c98b35", "#4b6f5c", "#56566c"]), 8, true);
  const wood = "#b23a2e";
  const sculpture = new Sculpture()
    .add("#cfc6b6", block([0, 6, 0], [104, 6, 84], 2))
    .add("#ddd5c6", block([0, 15, 0], [92, 5, 72], 2));
  for (let floor = 0; floor < floors; floor++) {
    const share = 1 - floor * 0.17;
    // A lower roof ends at `foot + 106`, above the next foot at `foot + 82`, so each storey grows
    // out of the roof beneath it without a gap.
    const foot = 20 + floor * 82;
    const [half, deep] = [66 * share, 48 * share];
    sculpture
      .add(
        isLit ? { colour: "#ffc46b", glow: 0.9 } : "#f0dfc0",
        block([0, foot + 28, 0], [half - 8, 28, deep - 8]),
      )
      .add(wood, block([0, foot + 52, 0], [half + 2, 5, deep + 2], 1))
      .add("#2f6f6a", block([0, foot + 60, 0], [half + 8, 4, deep + 8], 1))
      .add(cover, roof([0, foot + 60, 0], 112 * share, 88 * share, floor === floors - 1 ? 66 : 46));
    for (const x of [-1, -0.36, 0.36, 1])
      for (const z of [-1, 1])
        sculpture.add(wood, rod([x * half, foot, z * deep], [x * half, foot + 54, z * deep], 4.6));
    for (const x of [-0.7, 0, 0.7])
      sculpture.add("#8c2c24", block([x * half, foot + 12, deep - 6], [half * 0.28, 3, 2]));
    // The ground floor has no ledge, since `floor` is 0 there.
    if (floor) sculpture.add(wood, block([0, foot + 6, 0], [half + 14, 2.4, deep + 14], 1));
    for (const side of [-1, 1]) {
      const [x, y, z] = [side * 84 * share, foot + 46, 66 * share] as const;
      sculpture
        .add("#5a3a2c", rod([x, y + 22, z], [x, y, z], 0.9))
        .add({ colour: "#f0523c", glow: isLit ? 0.9 : 0.1 }, ball([x, y, z], [8, 9.5, 8]));
      if (isLit) sculpture.lamp([x, y, z], 70, "#ff7a4a");
    }
    if (isLit) sculpture.lamp([0, foot + 26, deep], 140);
  }
  // The tip of the highest roof: 60 up to its edge and 66 for its height make 126. Three floors
  // give 20 + 164 + 126 = 310. It has to follow the numbers in the loop, or the ornament floats or
  // sinks.
  const top = 20 + (floors - 1) * 82 + 126;
  return sculpture
    .add({ colour: "#e2b23f", gloss: 0.8 }, ball([0, top, 0], 7))
    .add({ colour: "#e2b23f", gloss: 0.8 }, rod([0, top, 0], [0, top + 24, 0], 3, 0.8));
}

export function lighthouse(isLit: boolean): Sculpture {
  // The bands change about every 49 units of height, beginning with white at the ground. The
  // narrow range of `soft` keeps their edges sharp.
  const [red, white] = [rgbOf("#d2463a"), rgbOf("#fbf6ec")];
  const sculpture = new Sculpture()
    .add(
      { colour: (_x, y) => mixRgb(red, white, soft(-0.06, 0.06, Math.sin(y * 0.064))) },
      drum([0, 112, 0], 42, 112, 2, 27),
    )
    .add("#3b3f4c", drum([0, 226, 0], 38, 4, 1))
    .add(isLit ? { colour: "#fff0b8", glow: 1 } : GLASS, drum([0, 246, 0], 20, 17))
    .add("#c23f34", drum([0, 274, 0], 28, 12, 1, 4))
    .add("#3b3f4c", rod([0, 284, 0], [0, 300, 0], 2))
    .add("#5c4036", block([0, 18, 40], [9, 18, 4], 1));
  // Ten posts at steps of 0.628 make 6.28, one full circle, so a different count needs a different
  // step.
  for (let post = 0; post < 10; post++) {
    const angle = post * 0.628;
    sculpture.add(
      "#3b3f4c",
      rod(
        [Math.cos(angle) * 35, 230, Math.sin(angle) * 35],
        [Math.cos(angle) * 35, 244, Math.sin(angle) * 35],
        1.2,
      ),
    );
  }
  // The tower narrows upwards, so the higher window sits further back: z 31.86 at y 92 and 28.89
  // at y 158.
  for (const y of [92, 158]) sculpture.add("#4a5566", block([2, y, 36 - y * 0.045], [6, 9, 4], 1));
  return isLit ? sculpture.lamp([0, 246, 0], 330, "#ffe9a8") : sculpture;
}

/**
 * Takes no `isLit`: windows, lanterns and lamps are on at any hour.
 */
export function shop(dice: Dice): Sculpture {
  const [stripe, white] = [
    rgbOf(dice.pick(["#d94f41", "#3f8a7a", "#e39a35", "#4d6fb0"])),
    rgbOf("#fff8ea"),
  ];
  const wall = dice.pick(["#7d4a3c", "#34506a", "#f0e0c8", "#5a7a68"]);
  const sculpture = new Sculpture()
    .add(wall, block([0, 80, 0], [104, 80, 62], 2))
    .add("#f4ead8", block([0, 164, 0], [110, 6, 68], 2))
    .add(LIT, block([-34, 52, 62], [54, 36, 2]))
    .add("#5b3b2e", block([62, 42, 62], [24, 42, 3], 1))
    .add(LIT, block([62, 52, 64], [17, 26, 2]))
    .add("#fff4dd", block([0, 136, 64], [76, 13, 4], 3))
    .add(
      { colour: (x) => mixRgb(stripe, white, soft(-0.1, 0.1, Math.sin(x * 0.21))) },
      rod([-96, 112, 66], [96, 112, 66], 3),
    )
    .add(
      { colour: (x) => mixRgb(stripe, white, soft(-0.1, 0.1, Math.sin(x * 0.21))) },
      { ...gable([0, 92, 62], 104, 46, 26, 2.4) },
    );
  // The bars stand within the large window, which reaches from x -88 to 20.
  for (const x of [-70, -34, 2]) sculpture.add("#5b3b2e", block([x, 52, 64.5], [1.6, 36, 1.5]));
  // Colours and places are matched by index, so both lists need the same length.
  for (const [index, x] of [-62, -46, -20, -6].entries())
    sculpture.add(
      ["#d9583f", "#7fae62", "#f2c14e", "#c77fa8"][index]!,
      ball([x, 24, 68], [8, 9, 6]),
    );
  for (const x of [-88, 90])
    sculpture
      .add({ colour: "#f0523c", glow: 0.9 }, ball([x, 96, 92], [9, 11, 9]))
      .lamp([x, 96, 92], 80, "#ff7a4a");
  return sculpture.lamp([-34, 52, 70], 190).lamp([62, 52, 70], 110);
}

export function windmill(dice: Dice): Sculpture {
  const [hubY, hubZ] = [206, 44];
  const sculpture = new Sculpture()
    .add("#f6efe2", drum([0, 96, 0], 52, 96, 2, 34))
    .add(tiles(dice.pick(["#b9493c", "#3f5f86"]), 8), drum([0, 212, 0], 42, 22, 2, 8))
    .add("#6b4a36", block([0, 26, 50], [14, 26, 5], 2))
    .add("#8fb6c9", block([0, 110, 42], [9, 12, 4], 1))
    .add("#5b4033", rod([0, hubY, 20], [0, hubY, hubZ + 6], 5));
  // Each wing is built upright above the hub and then turned about it, a quarter further each
  // time. The extra 0.45 tilts the whole cross. The cloth reaches from 20 to 104 above the hub,
  // ending level with its arm, and lies on the same side of each arm.
  for (let wing = 0; wing < 4; wing++) {
    const roll = wing * (Math.PI / 2) + 0.45;
    const centre = [0, hubY, hubZ] as const;
    sculpture
      .add("#6b4a36", turned(rod([0, hubY, hubZ], [0, hubY + 104, hubZ], 2.6), centre, { roll }))
      .add("#fffaf0", turned(block([11, hubY + 62, hubZ], [11, 42, 1.4], 0.5), centre, { roll }));
  }
  return sculpture;
}
