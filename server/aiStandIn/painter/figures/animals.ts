/*
 * Models animals from balls and rods that are added to a `Sculpture`, with y pointing up. Most
 * face along z and are mirrored in x by loops over `side`; the crane, whale, deer and fish face
 * along x and are mirrored in z. Coats are either a plain colour or a function of the position,
 * which blends two colours with `soft`. `add` changes the sculpture in place, which is why the
 * loops can drop its result.
 */
import type { Dice } from "../../../media/Dice";
import { mixRgb, rgbOf, soft } from "../colour";
import { type Material, Sculpture } from "../Sculpture";
import { ball, drum, rod, turned, type Point } from "../solids";

const BLACK_EYE = { colour: "#1f1a20", gloss: 1 };
const GLINT = { colour: "#ffffff", glow: 1 };

/**
 * For animals that face along z. The glint moves to the same side on both eyes instead of being
 * mirrored, as if one light caught them: with x 18 and size 6.8 the glints sit at 20.04 and
 * -15.96. Its centre lies just inside the surface of the eye, so that part of it stands out.
 */
function addEyes(sculpture: Sculpture, [x, y, z]: Point, size: number): void {
  for (const side of [-1, 1])
    sculpture
      .add(BLACK_EYE, ball([side * x, y, z], [size, size * 1.15, size * 0.8]))
      .add(GLINT, ball([side * x + size * 0.3, y + size * 0.45, z + size * 0.65], size * 0.28));
}

export function dog(dice: Dice, words = ""): Sculpture {
  const coats = [
    ["#dd9b52", "#fff3e2"],
    ["#f5ead9", "#ffffff"],
    ["#6d4c3b", "#d9b18c"],
    ["#3a373e", "#f3ede6"],
  ] as const;
  // Black is tested before white, so words with both give the black coat. The dice are used only
  // if neither is named, which means that a named colour leaves later draws of the same dice one
  // step behind.
  const [fur, belly] = /黑/.test(words) ? coats[3] : /白/.test(words) ? coats[1] : dice.pick(coats);
  const [own, light] = [rgbOf(fur), rgbOf(belly)];
  // Lightens a round patch about the muzzle, full within 22 and gone at 30, and a narrow stripe up
  // the forehead. The stripe fades with height: at the top of the head, y 178, about 0.22 of it is
  // left. The last factor keeps both to the front, from z 12 on.
  const face: Material = {
    colour: (x, y, z) =>
      mixRgb(
        own,
        light,
        Math.max(
          soft(30, 22, Math.hypot(x, (y - 112) * 1.1)),
          soft(9, 5, Math.abs(x)) * soft(190, 150, y),
        ) * soft(12, 24, z),
      ),
  };
  // A light oval on the front, 27 to each side and 38 up and down from y 70. Its edge is blurred
  // between 0.9 and 1.1 of that size.
  const chest: Material = {
    colour: (x, y, z) =>
      mixRgb(own, light, soft(1.1, 0.9, Math.hypot(x / 27, (y - 70) / 38)) * soft(5, 18, z)),
  };
  const sculpture = new Sculpture()
    .add(chest, ball([0, 42, -10], [45, 44, 42]))
    .add(chest, ball([0, 76, 4], [36, 42, 32]), 20)
    .add(face, ball([0, 136, 8], [46, 42, 40]), 12)
    .add(belly, ball([0, 119, 42], [21, 16, 24]), 12)
    .add({ colour: "#2b2428", gloss: 1 }, ball([0, 128, 64], [8, 5.5, 6]), 1)
    .add("#e2767a", ball([0, 104, 54], [7, 9, 6]), 2)
    .add({ colour: "#d6453c" }, drum([0, 96, 6], 33, 5, 3), 2)
    .add({ colour: "#f2c14e", gloss: 1 }, ball([0, 89, 38], 6.5))
    .add(fur, turned(rod([28, 30, -42], [52, 74, -52], 11, 7), [28, 30, -42], {}), 8);
  for (const side of [-1, 1])
    sculpture
      .add(fur, rod([side * 34, 160, 4], [side * 50, 118, 8], 15, 11), 8)
      .add(fur, ball([side * 33, 20, 12], [19, 21, 30]), 10)
      .add(belly, rod([side * 14, 60, 26], [side * 15, 9, 38], 12, 12), 9);
  addEyes(sculpture, [18, 143, 43], 6.8);
  return sculpture;
}

export function rabbit(dice: Dice): Sculpture {
  const fur = dice.pick(["#f8f1ea", "#d9b596", "#a79b97"]);
  const sculpture = new Sculpture()
    .add(fur, ball([0, 44, -6], [44, 46, 42]))
    .add(fur, ball([0, 110, 8], [39, 35, 35]), 14)
    .add("#ffffff", ball([0, 98, 36], [14, 10, 10]), 7)
    .add("#ea9a98", ball([0, 104, 45], [4, 3, 3]), 1)
    .add("#ffffff", ball([0, 26, -46], 15), 5);
  // The pink of each ear is thinner than the fur but set further forward. Moving it back to the
  // same z would bury it in the ear.
  for (const side of [-1, 1])
    sculpture
      .add(fur, rod([side * 14, 136, 2], [side * 24, 206, -6], 10, 9), 6)
      .add("#efb0ab", rod([side * 15, 146, 8], [side * 24, 202, 1], 5, 4.5), 2)
      .add(fur, ball([side * 18, 10, 32], [12, 9, 20]), 5)
      .add("#f2aaa4", ball([side * 24, 100, 33], [7, 5, 4]), 4);
  addEyes(sculpture, [19, 114, 35], 5.6);
  return sculpture;
}

/**
 * Takes no dice, so every panda is the same.
 */
export function panda(): Sculpture {
  const [black, white] = ["#2b2930", "#f7f3ec"];
  const sculpture = new Sculpture()
    .add(white, ball([0, 48, -4], [56, 52, 48]))
    .add(black, ball([0, 92, 0], [46, 20, 38]), 12)
    .add(white, ball([0, 138, 8], [54, 45, 44]), 8)
    .add("#fffdf8", ball([0, 122, 42], [18, 13, 13]), 8)
    .add(BLACK_EYE, ball([0, 130, 54], [6, 4, 4]), 1)
    .add({ colour: "#6fa04a" }, rod([-8, 74, 62], [62, 128, 52], 4.5))
    .add("#8cbf5c", ball([66, 134, 52], [16, 5, 8]))
    .add("#79ad4f", ball([54, 140, 54], [6, 15, 5]));
  // The dark patches round the eyes lean by `side * 0.5`, so they tilt in opposite directions. The
  // arms end near z 52, close to the stalk that is held in front of the body.
  for (const side of [-1, 1])
    sculpture
      .add(black, ball([side * 42, 176, 0], [17, 17, 11]), 3)
      .add(
        black,
        turned(ball([side * 21, 138, 43], [13, 16, 8]), [side * 21, 138, 43], { roll: side * 0.5 }),
        3,
      )
      .add(black, rod([side * 42, 86, 10], [side * 22, 70, 52], 16, 14), 6)
      .add(black, rod([side * 38, 18, 14], [side * 42, 20, 54], 21, 19), 6);
  // The patches end at about z 51 and the eyes at z 54, so the eyes stand out in front of them.
  addEyes(sculpture, [19, 140, 50], 5);
  return sculpture;
}

export function bird(dice: Dice, words = ""): Sculpture {
  const coats = [
    ["#4f93c8", "#f6d8b0"],
    ["#e2604a", "#ffe3c8"],
    ["#f2c14e", "#fff6dc"],
    ["#5aa68a", "#eef3d8"],
  ] as const;
  // Blue wins over red if the words name both, and the dice decide only without either.
  const [back, front] = /蓝/.test(words)
    ? coats[0]
    : /红/.test(words)
      ? coats[1]
      : dice.pick(coats);
  const [own, light] = [rgbOf(back), rgbOf(front)];
  // Light at the front, with a border that moves forward higher up and further out. In the middle
  // the change runs from z 4 to 16 at y 70, but from z 14 to 26 at y 110, so the head keeps more
  // of the darker colour.
  const feathers: Material = {
    colour: (x, y, z) => mixRgb(own, light, soft(4, 16, z - (y - 70) * 0.25 - Math.abs(x) * 0.2)),
  };
  const sculpture = new Sculpture()
    .add(feathers, ball([0, 52, 0], [36, 37, 40]))
    .add(feathers, ball([0, 88, 10], [28, 26, 27]), 14)
    .add({ colour: "#f09a3c", gloss: 0.5 }, rod([0, 86, 34], [0, 83, 47], 5.5, 1.5), 1)
    .add(back, rod([0, 46, -34], [0, 56, -84], 13, 6), 8);
  for (const side of [-1, 1])
    sculpture
      .add(
        back,
        turned(ball([side * 34, 54, -8], [9, 23, 34]), [side * 34, 54, -8], { pitch: 0.35 }),
        4,
      )
      .add("#a86a3c", rod([side * 10, 20, 4], [side * 11, 2, 6], 2.4));
  addEyes(sculpture, [17, 94, 28], 4.6);
  return sculpture;
}

export function crane(): Sculpture {
  const white = "#fbfaf5";
  // Points along the curve of the neck, from the body up to the head. Neighbours are joined by one
  // rod each, so four points make three rods.
  const neck: Point[] = [
    [18, 128, 0],
    [44, 158, 0],
    [34, 190, 0],
    [42, 218, 0],
  ];
  const sculpture = new Sculpture()
    .add(white, turned(ball([-6, 112, 0], [52, 27, 26]), [-6, 112, 0], { roll: 0.25 }))
    .add("#2b2c34", rod([-38, 108, 0], [-74, 82, 0], 17, 5), 8)
    .add("#3a3a42", rod([-2, 92, 6], [0, 4, 6], 3.2, 2.6))
    .add("#3a3a42", rod([4, 92, -6], [22, 58, -6], 3.2, 2.6))
    .add("#3a3a42", rod([22, 58, -6], [2, 42, -6], 2.6))
    .add(white, ball([44, 222, 0], [13, 10, 9]), 5)
    .add("#d5392f", ball([44, 231, 0], [8, 4, 6]), 2)
    .add("#8b8a78", rod([54, 221, 0], [86, 212, 0], 3.8, 1.2));
  // Each rod starts as thick as the one before ended: 9 to 7.4, 7.4 to 5.8, then 5.8 to 4.2. A
  // change to one of the two formulas needs the same change in the other, or the neck gets steps.
  for (const [index, from] of neck.slice(0, -1).entries())
    sculpture.add(
      index ? white : "#f1efe8",
      rod(from, neck[index + 1]!, 9 - index * 1.6, 7.4 - index * 1.6),
      6,
    );
  return sculpture.add(BLACK_EYE, ball([49, 224, 7], 1.8)).add(BLACK_EYE, ball([49, 224, -7], 1.8));
}

export function whale(): Sculpture {
  const [blue, white] = [rgbOf("#3f6fae"), rgbOf("#eaf2f5")];
  const skin: Material = {
    gloss: 0.35,
    // The belly is light below a line that rises towards the head: the change begins at y 0 for x
    // 100, but at y -9 for x -50. The sine draws grooves along the body, about 11.4 apart in z,
    // where the white drops to 0.64. The last factor lets the white run out towards the tail.
    colour: (x, y, z) =>
      mixRgb(
        blue,
        white,
        soft(-6, -16, y - x * 0.06) * (0.82 + 0.18 * Math.sin(z * 0.55)) * soft(-90, -20, x),
      ),
  };
  const sculpture = new Sculpture()
    .add(skin, ball([46, 0, 0], [100, 58, 60]))
    .add(skin, rod([0, 4, 0], [-150, 44, 0], 44, 8), 40)
    .add("#345f99", ball([30, 54, 0], [20, 8, 5]), 8);
  for (const side of [-1, 1])
    sculpture
      .add("#345f99", rod([-148, 44, 0], [-188, 66, side * 48], 11, 4), 10)
      .add(
        "#345f99",
        turned(ball([34, -34, side * 66], [20, 7, 38]), [34, -34, side * 66], {
          pitch: side * 0.5,
          yaw: 0.3,
        }),
        8,
      )
      .add(BLACK_EYE, ball([104, -2, side * 45], 5.2))
      .add(GLINT, ball([106, 0.5, side * 49.5], 1.5));
  return sculpture;
}

export function deer(): Sculpture {
  const [fur, light] = [rgbOf("#bb7c4c"), rgbOf("#fdf0dc")];
  const coat: Material = {
    // The belly is light below y 84. The spots appear only on the back, from y 104 up, and fade
    // out towards the chest between x 20 and 34.
    colour(x, y, z) {
      // The distance to the middle of a cell in a grid of 17 by 15. Adding 400 keeps the remainder
      // positive, since `%` keeps the sign: x -10 gives 390 % 17 = 16, so 7.5 from the middle.
      // Without it the spots would break off at zero.
      const spot = Math.hypot((((x + 400) % 17) - 8.5) * 1, ((y + z * 0.3 + 400) % 15) - 7.5);
      return mixRgb(
        fur,
        light,
        Math.max(soft(96, 84, y), soft(4, 2.6, spot) * soft(104, 112, y) * soft(34, 20, x) * 0.9),
      );
    },
  };
  const sculpture = new Sculpture()
    .add(coat, ball([-10, 110, 0], [56, 29, 25]))
    .add(fur.length ? "#bb7c4c" : coat, rod([32, 118, 0], [56, 168, 0], 17, 12), 10)
    .add("#bb7c4c", ball([64, 178, 0], [20, 16, 14]), 8)
    .add("#e9cfae", rod([74, 174, 0], [94, 166, 0], 10, 7), 6)
    .add(BLACK_EYE, ball([101, 168, 0], 4))
    .add("#fdf0dc", rod([-62, 120, 0], [-72, 108, 0], 8, 5), 4);
  for (const side of [-1, 1]) {
    sculpture
      .add("#a96d41", rod([34, 96, side * 13], [36, 4, side * 13], 9, 5), 6)
      .add("#a96d41", rod([-46, 98, side * 13], [-50, 4, side * 13], 11, 5), 6)
      .add("#bb7c4c", rod([54, 188, side * 11], [42, 200, side * 26], 7, 3), 4)
      .add(BLACK_EYE, ball([72, 182, side * 12.5], 3.6));
    // Adds one piece of an antler, thinner at its end.
    const branch = (from: Point, to: Point) => sculpture.add("#7d5a3f", rod(from, to, 3.4, 2), 1);
    // The next two pieces fork from the end of this one. The last one starts at [52, 206], a point
    // a little over halfway along it, so moving this piece means moving the other three.
    branch([60, 190, side * 7], [46, 218, side * 22]);
    branch([46, 218, side * 22], [58, 244, side * 28]);
    branch([46, 218, side * 22], [30, 236, side * 36]);
    branch([52, 206, side * 16], [70, 222, side * 20]);
  }
  return sculpture;
}

export function fox(): Sculpture {
  const [fur, white] = [rgbOf("#e2702f"), rgbOf("#fff4e6")];
  const face: Material = {
    // The border of the white rises with the distance from the middle. Between the eyes it starts
    // below y 112, but at 40 to the side below y 148, which gives white cheeks under a pointed red
    // forehead.
    colour: (x, y, z) =>
      mixRgb(fur, white, soft(0, 8, Math.abs(x) * 0.9 + 112 - y) * soft(6, 22, z)),
  };
  const chest: Material = {
    colour: (x, y, z) =>
      mixRgb(fur, white, soft(1.1, 0.9, Math.hypot(x / 22, (y - 66) / 42)) * soft(5, 18, z)),
  };
  // The tail is three rods in a row, each starting where the last one ended, and the third is the
  // white tip. It lies on one side only, so it is not part of the loop below.
  const sculpture = new Sculpture()
    .add(chest, ball([0, 40, -8], [40, 42, 38]))
    .add(chest, ball([0, 74, 4], [31, 42, 28]), 20)
    .add(face, ball([0, 128, 8], [47, 34, 36]), 10)
    .add(face, rod([0, 118, 34], [0, 112, 60], 14, 5), 12)
    .add(BLACK_EYE, ball([0, 114, 65], 5))
    .add("#e2702f", rod([38, 16, -10], [70, 40, 16], 15, 21), 8)
    .add("#e2702f", rod([70, 40, 16], [60, 74, 26], 21, 14), 10)
    .add("#fff4e6", rod([60, 74, 26], [50, 96, 28], 13, 3), 8);
  for (const side of [-1, 1])
    sculpture
      .add("#e2702f", rod([side * 28, 150, 4], [side * 40, 184, 2], 15, 3), 6)
      .add("#3a2a2c", rod([side * 29, 154, 12], [side * 39, 180, 6], 8, 2), 2)
      .add("#4a3230", rod([side * 12, 50, 26], [side * 13, 8, 34], 10, 10), 8);
  addEyes(sculpture, [19, 130, 37], 5.6);
  return sculpture;
}

export function fish(dice: Dice): Sculpture {
  const [own, white] = [rgbOf(dice.pick(["#ee6a35", "#e8453a", "#f2a83a"])), rgbOf("#fff6ea")];
  const scales: Material = {
    gloss: 0.5,
    // Two waves add up to uneven patches. In the middle of the body the sum is sin(1), about 0.84,
    // which is white; at x -18 it is near 0, which leaves the own colour.
    colour: (x, y, z) =>
      mixRgb(
        own,
        white,
        soft(0.1, 0.4, Math.sin(x * 0.055 + 1) + Math.sin(y * 0.09 + z * 0.05) * 0.5),
      ),
  };
  // The fins have one even colour, a little nearer to the body's than to white. They are only 3
  // thick, so they look like cloth.
  const veil = { colour: () => mixRgb(own, white, 0.45) };
  const sculpture = new Sculpture()
    .add(scales, ball([20, 0, 0], [68, 34, 26]))
    .add(scales, rod([-20, 0, 0], [-62, 3, 0], 21, 8), 16)
    .add(veil, ball([-92, 22, 0], [36, 14, 3]), 8)
    .add(veil, ball([-92, -14, 0], [34, 12, 3]), 8)
    .add(veil, ball([8, 38, 0], [30, 17, 3]), 6);
  for (const side of [-1, 1])
    sculpture
      .add(
        veil,
        turned(ball([22, -24, side * 26], [15, 5, 22]), [22, -24, side * 26], { yaw: 0.5 }),
        4,
      )
      .add(BLACK_EYE, ball([64, 8, side * 17], 5.5))
      .add(GLINT, ball([66, 10.5, side * 21], 1.6));
  return sculpture;
}
