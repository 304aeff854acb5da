/*
 * Builds still-life objects and two characters, each function starting a new sculpture and
 * returning it finished. The dice choose colours only; sizes and positions are fixed, so a figure
 * keeps its proportions whatever is drawn. Repeated parts such as stems, cream drips and noodles
 * come from loops whose index is run through remainders and sines, giving an uneven but repeatable
 * look. The functions share no state, and skyLantern needs no dice at all.
 */
import type { Dice } from "../../../media/Dice";
import { mixRgb, rgbOf, soft } from "../colour";
import { Sculpture } from "../Sculpture";
import { ball, block, drum, ring, rod, type Solid, turned } from "../solids";

export function vase(dice: Dice, words = ""): Sculpture {
  const glaze = dice.pick(["#f4efe4", "#5f8fa8", "#d98a6a", "#3f5f6a"]);
  // Red words are tested before yellow ones, so text with both gets red petals. The second dice
  // draw happens only when neither is mentioned; the glaze has been drawn by then in any case.
  const petals = /玫瑰|红/.test(words)
    ? ["#c93a44", "#e8656a"]
    : /黄|向日葵/.test(words)
      ? ["#f2b83a", "#ffdc70"]
      : dice.pick([
          ["#ee8fa0", "#ffd3d6"],
          ["#f2a24a", "#ffd9a0"],
          ["#b58ad0", "#e2c9f0"],
          ["#d9483b", "#ff9a7a"],
        ]);
  const sculpture = new Sculpture()
    .add({ colour: glaze, gloss: 0.8 }, ball([0, 40, 0], [38, 40, 38]))
    .add({ colour: glaze, gloss: 0.8 }, drum([0, 82, 0], 15, 18, 3, 20), 16)
    .add({ colour: glaze, gloss: 0.5 }, ring([0, 99, 0], 18, 3), 3);
  for (let stem = 0; stem < 7; stem++) {
    const turn = stem * 2.4 + 0.4;
    // Stem 0 stands upright in the middle and the others lean out by 26, 41 or 56. The further
    // out, the lower the tip, which rounds the bouquet: stem 1 gets 41 and ends at 190 - 32.8 + 14
    // = 171.2, stem 2 gets 56 and ends at 145.2.
    const out = stem ? 26 + (stem % 3) * 15 : 0;
    const tip = [
      Math.sin(turn) * out,
      190 - out * 0.8 + (stem % 2) * 14,
      Math.cos(turn) * out * 0.7,
    ] as const;
    sculpture.add("#5f8f4f", rod([0, 92, 0], tip, 2.6));
    for (let petal = 0; petal < 6; petal++) {
      // About a sixth of a full turn, so six petals close the circle. An even count also lets the
      // two colours alternate without a clash where the ring meets.
      const angle = petal * 1.047;
      const at = [
        tip[0] + Math.cos(angle) * 10,
        tip[1] + 8,
        tip[2] + Math.sin(angle) * 10,
      ] as const;
      sculpture.add(petals[petal % 2]!, ball(at, [10, 16, 10]), 3);
    }
    // Only odd stems carry a leaf. It is tilted about its own centre, and stem 3 leans the
    // opposite way from 1 and 5.
    if (stem % 2)
      sculpture.add(
        "#76a85c",
        turned(ball([tip[0] * 0.8, 128, tip[2]], [7, 24, 4]), [tip[0] * 0.8, 128, tip[2]], {
          roll: stem % 3 ? 0.6 : -0.6,
        }),
        2,
      );
  }
  return sculpture;
}

export function teapot(dice: Dice): Sculpture {
  const glaze = { colour: dice.pick(["#f3ede0", "#6f9a88", "#8a5a48", "#4f6f92"]), gloss: 0.9 };
  const [wood, dark] = [rgbOf("#a8713f"), rgbOf("#7c4f2c")];
  const tea = { colour: "#c98a3a", gloss: 1 };
  // Returns a function that still has to be given the sculpture; calling cup alone adds nothing.
  // The tea's surface lies at 37.8, just above the cup's edge at 37, so it isn't buried in the
  // solid cup.
  const cup = (x: number, z: number) => (sculpture: Sculpture) =>
    sculpture.add(glaze, drum([x, 24, z], 14, 13, 3, 22)).add(tea, drum([x, 36, z], 18.5, 1.8));
  const sculpture = new Sculpture()
    .add(
      {
        // Wood grain for the tray: bands across z, bent by a slow wave along x so that they don't
        // run straight.
        colour: (x, _y, z) =>
          mixRgb(wood, dark, soft(0.2, 0.9, Math.sin(z * 0.5 + Math.sin(x * 0.03) * 3))),
      },
      drum([10, 5, 6], 122, 5, 2),
    )
    .add(glaze, ball([-28, 50, -12], [46, 38, 46]))
    .add(glaze, rod([10, 44, -12], [42, 78, -12], 10, 5), 8)
    .add(glaze, drum([-28, 86, -12], 24, 4, 2), 3)
    .add(glaze, ball([-28, 97, -12], 7), 3)
    .add(glaze, turned(ring([-74, 54, -12], 22, 4.5), [-74, 54, -12], { pitch: Math.PI / 2 }), 4);
  cup(46, 44)(sculpture);
  cup(84, 6)(sculpture);
  return sculpture;
}

export function skyLantern(): Sculpture {
  const [low, high] = [rgbOf("#fff0b0"), rgbOf("#f2793a")];
  const paper: Solid = drum([0, 30, 0], 17, 28, 8, 25);
  // The gradient from 4 to 58 nearly spans the paper, which reaches from 2 to 58, so changing the
  // drum's height means changing these limits.
  return new Sculpture().add(
    { colour: (_x, y) => mixRgb(low, high, soft(4, 58, y)), glow: 1 },
    paper,
  );
}

export function cake(dice: Dice): Sculpture {
  const cream = dice.pick(["#ffe4e2", "#fff3dc", "#dff0ea"]);
  const [sponge, filling] = [rgbOf("#fff6ea"), rgbOf("#ee8f97")];
  const layers = {
    // Paints the filling as bands instead of modelling it. The sine peaks at heights of about 9
    // and 46, which puts two pink layers in the sponge between 8 and 72.
    colour: (_x: number, y: number) => mixRgb(sponge, filling, soft(0.7, 0.9, Math.sin(y * 0.17))),
  };
  const sculpture = new Sculpture()
    .add({ colour: "#f7f4ee", gloss: 0.8 }, drum([0, 5, 0], 96, 4, 2))
    .add(layers, drum([0, 40, 0], 74, 32, 4))
    .add({ colour: cream, gloss: 0.4 }, drum([0, 74, 0], 77, 9, 7), 4);
  for (let drop = 0; drop < 14; drop++) {
    // One fourteenth of a full turn, so it must change along with the number of drops.
    const angle = drop * 0.4488;
    const at = [Math.cos(angle) * 74, Math.sin(angle) * 74] as const;
    // The drips end at 58, 50 or 42 in rotation, which keeps the edge of the cream uneven.
    sculpture.add(
      { colour: cream, gloss: 0.4 },
      rod([at[0], 74, at[1]], [at[0], 58 - (drop % 3) * 8, at[1]], 7.5),
      5,
    );
    if (drop % 2)
      sculpture.add({ colour: "#d8343f", gloss: 0.8 }, ball([at[0] * 0.76, 90, at[1] * 0.76], 10));
  }
  // The positions double as the colour index: (x + 22) / 22 gives 0, 1 and 2, so other values of x
  // would need another way to choose. The middle candle stands 12 further forward.
  for (const x of [-22, 0, 22])
    sculpture
      .add(
        ["#7fb6d8", "#f2c14e", "#9ad0a4"][(x + 22) / 22]!,
        rod([x, 82, x ? 0 : 12], [x, 120, x ? 0 : 12], 3.4),
      )
      .add({ colour: "#ffd66a", glow: 1 }, ball([x, 130, x ? 0 : 12], [3.6, 8, 3.6]))
      .lamp([x, 130, 0], 70, "#ffc86a");
  return sculpture;
}

export function noodles(dice: Dice): Sculpture {
  const bowl = { colour: dice.pick(["#c8402f", "#2f5878", "#f4efe4"]), gloss: 0.8 };
  const [soup, shine] = [rgbOf("#d98a3a"), rgbOf("#f6c878")];
  const sculpture = new Sculpture()
    .add("#a8713f", drum([0, 3, 0], 128, 3, 1))
    .add(bowl, drum([0, 40, 0], 42, 32, 4, 92))
    .add(bowl, ring([0, 71, 0], 90, 4), 3)
    .add(
      {
        colour: (x, _y, z) =>
          mixRgb(soup, shine, soft(0.2, 1, Math.sin(x * 0.1) * Math.sin(z * 0.12))),
        gloss: 0.7,
      },
      drum([0, 71, 0], 87, 3, 1),
    );
  // Tangles 16 rings of five sizes. All turn about the bowl's centre and not their own, so the
  // slight tilt also lifts or lowers them. The widest reaches about 24 + 48 + 3.4 = 75 from the
  // middle, inside the soup's radius of 87.
  for (let strand = 0; strand < 16; strand++) {
    const turn = strand * 1.3;
    const out = 16 + (strand % 5) * 8;
    sculpture.add(
      "#f8dc9c",
      turned(ring([Math.cos(turn) * 16 - 8, 74, Math.sin(turn) * 16], out, 3.4), [0, 74, 0], {
        roll: 0.06 * Math.sin(strand),
        pitch: 0.07 * Math.cos(strand),
      }),
      1,
    );
  }
  sculpture
    .add({ colour: "#fffaf0", gloss: 0.5 }, ball([44, 78, 24], [27, 10, 20]))
    .add({ colour: "#f59a2c", gloss: 0.8 }, ball([44, 84, 24], [12, 7, 11]))
    .add("#3f6f4a", drum([-54, 88, -28], 24, 2, 1))
    .add("#9a4a32", ball([-32, 80, 42], [24, 7, 15]));
  // Different factors for x and z scatter the pieces instead of setting them on a circle, without
  // using the dice.
  for (let onion = 0; onion < 12; onion++)
    sculpture.add(
      "#6fb04f",
      ring([Math.sin(onion * 2.1) * 42, 81, Math.cos(onion * 1.7) * 44], 3.6, 1.5),
    );
  // Here side is a sideways shift, not a sign: the two chopsticks lie parallel, 9 apart.
  for (const side of [0, 9])
    sculpture.add("#7a3f2a", rod([58 + side, 78, -62], [128 + side, 96, 30], 2.6));
  return sculpture;
}

export function snowman(dice: Dice): Sculpture {
  const scarf = dice.pick(["#d5402f", "#2f6f9a", "#3f8a5c"]);
  const coal = { colour: "#26242c", gloss: 0.4 };
  const sculpture = new Sculpture()
    .add("#ffffff", ball([0, 48, 0], [58, 50, 56]))
    .add("#ffffff", ball([0, 112, 0], [42, 38, 40]), 6)
    .add("#ffffff", ball([0, 164, 0], 32), 4)
    .add(scarf, ring([0, 140, 0], 30, 8), 3)
    .add(scarf, rod([20, 136, 26], [28, 100, 42], 8, 9), 4)
    .add("#f08a35", rod([0, 164, 30], [4, 161, 56], 5, 1.4))
    .add("#2c2a34", drum([0, 190, 0], 42, 3, 1))
    .add("#2c2a34", drum([0, 208, 0], 27, 18, 2))
    .add(scarf, drum([0, 196, 0], 28, 4));
  for (const side of [-1, 1])
    sculpture
      .add(coal, ball([side * 11, 172, 28], 3.8))
      .add("#6b4a36", rod([side * 38, 118, 0], [side * 86, 146, 8], 2.8, 1.8));
  // The outer buttons sit slightly further back to follow the curve of the belly: z is 40 in the
  // middle and about 38.1 at heights 96 and 128.
  for (const y of [96, 112, 128])
    sculpture.add(coal, ball([0, y, 40 - Math.abs(y - 112) * 0.12], 3.8));
  return sculpture;
}

export function robot(dice: Dice): Sculpture {
  const paint = { colour: dice.pick(["#f2f4f7", "#f2c14e", "#7fb8c4", "#e98a6a"]), gloss: 0.6 };
  const joint = { colour: "#5b6472", gloss: 0.5 };
  const light = { colour: "#7ff0e6", glow: 1 };
  const sculpture = new Sculpture()
    .add(paint, block([0, 96, 0], [40, 38, 30], 14))
    .add(joint, drum([0, 138, 0], 11, 8))
    .add(paint, block([0, 176, 0], [52, 36, 38], 20))
    .add({ colour: "#1d2434", gloss: 1 }, block([0, 176, 34], [40, 23, 7], 6))
    .add(joint, rod([0, 210, 0], [0, 232, 0], 2))
    .add({ colour: "#ff8a5a", glow: 1 }, ball([0, 236, 0], 6))
    .add(light, ball([0, 102, 29], [9, 9, 4]));
  for (const side of [-1, 1])
    sculpture
      .add(light, ball([side * 17, 179, 41], [6.5, 8, 2.6]))
      .add(joint, rod([side * 42, 118, 0], [side * 60, 92, 6], 6))
      .add(paint, rod([side * 60, 92, 6], [side * 56, 62, 18], 11, 12), 2)
      .add(joint, rod([side * 18, 58, 0], [side * 18, 26, 0], 7))
      .add(paint, block([side * 18, 12, 6], [15, 12, 22], 8));
  // The lamp sits at the screen and repeats the colour of the eyes, so its light seems to come
  // from the face.
  return sculpture.lamp([0, 176, 40], 130, "#7ff0e6");
}
