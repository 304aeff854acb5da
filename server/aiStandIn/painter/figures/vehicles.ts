/*
 * Builds vehicles out of simple solids. Each exported function fills a new Sculpture with pairs of
 * a material and a solid, adds lamps where light should fall, and returns it. Lengths run along x
 * and heights along y, with the ground near 0; the train and the bus carry their headlights at the
 * +x end. Sizes of blocks and balls are half extents, so neighbouring numbers must be checked with
 * that in mind. Colours come from the dice passed in, so the order of the picks is part of the
 * result.
 */
import type { Dice } from "../../../media/Dice";
import { mixRgb, rgbOf, soft } from "../colour";
import { Sculpture } from "../Sculpture";
import { ball, block, drum, rod, type Solid, turned, within, without } from "../solids";

const GLASS_LIT = { colour: "#ffdf9a", glow: 1 };

/**
 * Cuts an ellipsoid off at a flat rim and hollows it with a smaller one set higher. With a height
 * of 30, the outside reaches down to 30 - 37.5 = -7.5, the rim lies at 31.5 and the inner floor at
 * 37.5 - 30 = 7.5.
 */
function hull(length: number, breadth: number, height: number): Solid {
  const body = ball([0, height, 0], [length, height * 1.25, breadth]);
  const below = block([0, 0, 0], [length * 1.1, height * 1.05, breadth * 1.2]);
  return without(
    within(body, below),
    ball([0, height * 1.25, 0], [length * 0.93, height, breadth * 0.82]),
  );
}

export function riverBoat(isLit: boolean): Sculpture {
  const [mat, dark] = [rgbOf("#8a7350"), rgbOf("#5d4a36")];
  // The inner drum is longer than the outer one (80 against 62), which leaves both ends of the
  // cover open. It also sits 2 lower, so the shell is 72 - 67 = 5 thick at the top.
  const cover = without(
    turned(drum([0, 34, 0], 38, 62), [0, 34, 0], { roll: Math.PI / 2 }),
    turned(drum([0, 32, 0], 35, 80), [0, 32, 0], { roll: Math.PI / 2 }),
  );
  const sculpture = new Sculpture()
    .add("#4a382f", hull(136, 40, 30))
    .add("#6d5342", block([0, 17, 0], [84, 3, 20], 2))
    .add(
      {
        // The product of the two sines changes sign along the length and around the arch, which
        // gives a chequered weave. The angle is taken around y = 34, the axis of the outer drum,
        // and has to move with it.
        colour: (x, y, z) =>
          mixRgb(
            mat,
            dark,
            soft(0.1, 0.5, Math.sin(x * 0.4) * Math.sin(Math.atan2(z, y - 34) * 14)),
          ),
      },
      cover,
    )
    .add("#5b4433", rod([96, 20, 0], [96, 88, 0], 2))
    .add("#5b4433", rod([96, 88, 0], [112, 84, 0], 1.6))
    .add({ colour: "#ff8a4a", glow: isLit ? 1 : 0.25 }, ball([112, 70, 0], [9, 11, 9]));
  return isLit ? sculpture.lamp([112, 70, 0], 150, "#ff9a55").lamp([56, 34, 0], 90) : sculpture;
}

/** A triangular sail that the wind has filled, on one side of its mast. */
const sailCloth = (side: number, reach: number, top: number): Solid => ({
  centre: [(side * reach) / 2, 34 + top / 2, 0],
  reach: Math.hypot(reach / 2, top / 2) + 16,
  // The largest term wins, so a point is inside only where all five bounds are negative. The
  // factor 0.7 shrinks two of them because a curved surface can be nearer than the gap measured
  // along one axis.
  distance(x, y, z) {
    const [out, up] = [x * side, y - 34];
    // The exponent below 1 bows the outer edge: with a reach of 76, the sail is still 76 * 0.5 **
    // 0.85, about 42, wide at half height, where a straight edge would give 38.
    const edge = reach * (1 - up / top) ** 0.85;
    // Bulges by 13 halfway between mast and edge and by nothing at either. The 16 added to `reach`
    // above leaves room for this and for the 1.6 of cloth.
    const belly = 13 * Math.sin(Math.min(1, Math.max(0, out / Math.max(1, edge))) * Math.PI);
    return Math.max(
      (Math.abs(z - belly) - 1.6) * 0.7,
      3 - out,
      (out - Math.max(0, edge || 0)) * 0.7,
      -up,
      up - top,
    );
  },
});

export function sailBoat(dice: Dice, words = ""): Sculpture {
  // Words that contain 红 fix the colour without a pick, so the hull colour below then comes from
  // an earlier roll.
  const sail = /红/.test(words)
    ? "#d9483b"
    : dice.pick(["#fdf6e8", "#f0a05a", "#d9574a", "#fbe3b4"]);
  return new Sculpture()
    .add(dice.pick(["#7c4a35", "#2f5878", "#b9473a"]), hull(84, 28, 22))
    .add("#d8b98f", block([0, 15, 0], [46, 2, 13], 1))
    .add("#6b4a36", rod([0, 10, 0], [0, 236, 0], 2.8, 1.6))
    .add(sail, sailCloth(-1, 76, 188))
    .add(mixSail(sail), sailCloth(1, 58, 160))
    .add("#d9483b", block([10, 230, 0], [10, 5, 0.8]));
}

const mixSail = (sail: string) => ({ colour: () => mixRgb(rgbOf(sail), [255, 255, 255], 0.35) });

export function train(dice: Dice, isLit: boolean): Sculpture {
  const paint = dice.pick(["#d2483a", "#2f7a6c", "#3b62a0"]);
  const sculpture = new Sculpture();
  // The cars are 144 apart and 132 long, which leaves gaps of 12.
  for (const [index, x] of [-150, -6, 138].entries()) {
    const [own, cream] = [rgbOf(paint), rgbOf("#fdf1d8")];
    // The cream band runs from y = 40 to 80 and fades over 2 at both borders. The panes, from 49
    // to 71, lie within it.
    sculpture
      .add(
        { colour: (_x, y) => mixRgb(own, cream, soft(38, 40, y) * soft(82, 80, y)), gloss: 0.3 },
        block([x, 52, 0], [66, 38, 30], index === 2 ? 16 : 7),
      )
      .add("#43434f", block([x, 91, 0], [60, 4, 24], 3))
      .add("#33333d", block([x, 14, 0], [60, 6, 24], 2));
    for (const wheel of [-42, -22, 22, 42])
      sculpture.add(
        "#26262e",
        turned(drum([x + wheel, 9, 22], 9.5, 3, 1), [x + wheel, 9, 22], { pitch: Math.PI / 2 }),
      );
    for (const pane of [-44, -22, 0, 22, 44])
      sculpture.add(
        isLit ? GLASS_LIT : { colour: "#8fb6c9", gloss: 1 },
        block([x + pane, 60, 29], [8, 11, 2.4], 1.5),
      );
    if (isLit) sculpture.lamp([x, 60, 30], 130);
    // Sits in the middle of the gap and is 16 long, so it reaches 2 into both cars. The last car
    // gets none, as its front carries the headlight.
    if (index < 2) sculpture.add("#33333d", block([x + 72, 40, 0], [8, 20, 16], 2));
  }
  return sculpture
    .add({ colour: "#fff2c0", glow: 1 }, ball([204, 44, 12], 6))
    .lamp([208, 44, 12], 150, "#fff0c0");
}

export function balloon(dice: Dice): Sculpture {
  const [first, second] = dice
    .pick([
      ["#d9483b", "#fdf3df"],
      ["#2f7f8c", "#f6c95a"],
      ["#e88a4a", "#fff1d6"],
      ["#7a5fa8", "#f7c6c0"],
    ] as const)
    .map(rgbOf) as [ReturnType<typeof rgbOf>, ReturnType<typeof rgbOf>];
  // Eight waves around the vertical axis make 16 stripes, eight of each colour. Balloon and neck
  // share this material, so the stripes run on from one to the other.
  const cloth = {
    colour: (x: number, _y: number, z: number) =>
      mixRgb(first, second, soft(-0.12, 0.12, Math.sin(Math.atan2(z, x) * 8))),
  };
  const sculpture = new Sculpture()
    .add(cloth, ball([0, 170, 0], [80, 84, 80]))
    .add(cloth, drum([0, 96, 0], 22, 26, 1, 60), 22)
    .add("#9c6b40", block([0, 14, 0], [18, 14, 18], 3))
    .add("#c48d58", block([0, 27, 0], [20, 3, 20], 2));
  for (const x of [-1, 1])
    for (const z of [-1, 1])
      sculpture.add("#6b4a36", rod([x * 17, 26, z * 17], [x * 20, 74, z * 20], 1));
  return sculpture;
}

export function bus(dice: Dice): Sculpture {
  const [own, cream] = [
    rgbOf(dice.pick(["#3f7f8f", "#d95a45", "#e0a23c", "#4a68a6"])),
    rgbOf("#fff4dc"),
  ];
  const sculpture = new Sculpture()
    .add(
      { colour: (_x, y) => mixRgb(own, cream, soft(56, 59, y)), gloss: 0.5 },
      block([0, 62, 0], [104, 48, 38], 14),
    )
    .add(GLASS_LIT, block([102, 76, 0], [3, 18, 29], 2))
    .add("#2b2b33", block([0, 16, 0], [92, 6, 32], 2));
  for (const x of [-76, -42, -8, 26]) sculpture.add(GLASS_LIT, block([x, 78, 37], [14, 14, 2], 2));
  sculpture.add(GLASS_LIT, block([70, 62, 37], [13, 34, 2], 2));
  // The factor 1.22 moves the small disc outwards on either side: the wheel ends at 32 + 7 = 39,
  // the disc at about 41. At the same z it would be hidden inside the wheel.
  for (const x of [-62, 60])
    for (const z of [-32, 32])
      sculpture
        .add("#24242c", turned(drum([x, 16, z], 17, 7, 3), [x, 16, z], { pitch: Math.PI / 2 }))
        .add(
          "#cfd3da",
          turned(drum([x, 16, z * 1.22], 7, 2, 1), [x, 16, z * 1.22], { pitch: Math.PI / 2 }),
        );
  for (const z of [-24, 24]) sculpture.add({ colour: "#fff2c0", glow: 1 }, ball([103, 34, z], 6));
  return sculpture.lamp([110, 34, 24], 170, "#fff0c0").lamp([0, 78, 40], 170);
}
