/*
 * Paints a small planet in space, the sea floor, a room and a plain backdrop. Each setting lays
 * its layers into the scene at given depths and returns the spot where figures are to stand, with
 * a light of its own where the scene's light would not fit. Chance comes from the scene's dice, so
 * adding, dropping or moving a draw changes the later ones for the same seed. Animated layers
 * therefore get their random values beforehand and only compute with the time.
 */
import { dab, fade, glow, texture } from "../brushes";
import type { Brief } from "../Brief";
import { clear, mix, rgbOf, soft, type Rgb, mixRgb } from "../colour";
import { type Light, lightAt } from "../light";
import { MARGIN, Scene } from "../Scene";
import { Sculpture } from "../Sculpture";
import { still } from "../render";
import { ball, block, drum, rod } from "../solids";
import { place, type Spot } from "../stage";
import { lake, meadow, sea } from "./nature";
import { skyline } from "./town";
import { paintMountains } from "../land";

/** On a small world among others. */
export function space(scene: Scene): Spot {
  const { dice, width, height, noise } = scene;
  const [deep, cloud, bright] = dice.pick([
    ["#0a0a24", "#5b3f9c", "#f08cb4"],
    ["#06121f", "#1f6f86", "#8fe3d0"],
    ["#140a22", "#7a3a7c", "#ffb27a"],
  ] as const);
  const [dark, mid, light] = [deep, cloud, bright].map(rgbOf) as [Rgb, Rgb, Rgb];
  const start = dice.between(0, 99);
  scene.paint(0, (pen) =>
    texture(
      pen,
      { x: -MARGIN, y: -MARGIN, width: width + 2 * MARGIN, height: height + 2 * MARGIN },
      0.4,
      (x, y, out, at) => {
        // One on a slanting line through the upper part of the sky, falling to zero at 0.4 of the
        // height above or below it. In the middle column, 0.35 of the height gives 1, 0.55 gives
        // 0.5 and 0.75 gives 0.
        const band =
          1 - Math.min(1, Math.abs((y - height * 0.35 + (x - width / 2) * 0.5) / (height * 0.4)));
        const gas = noise.layered(x / 330 + start, y / 260, 6) * 1.5 - 0.42 + band * 0.45;
        // Both branches reach the middle colour at 0.55, so no edge shows where they meet.
        const colour =
          gas < 0.55
            ? mixRgb(dark, mid, soft(0, 0.55, gas))
            : mixRgb(mid, light, soft(0.55, 1.25, gas));
        [out[at], out[at + 1], out[at + 2]] = colour;
        out[at + 3] = 255;
      },
    ),
  );
  // Chosen once, outside the animation, so that stars keep their places from frame to frame. The
  // sixth power favours small ones: a roll of 0.5 gives 0.64, and only rolls above about 0.93 pass
  // the 2.3 that earns a halo.
  const stars = Array.from({ length: 420 }, () => ({
    x: dice.between(-MARGIN, width + MARGIN),
    y: dice.between(-MARGIN, height),
    size: 0.6 + 2.6 * dice.roll() ** 6,
  }));
  scene.animate(0.02, (pen, seconds) => {
    for (const { x, y, size } of stars) {
      pen.fillStyle = clear("#fffaf0", 0.6 + 0.4 * Math.sin(seconds * 1.7 + x));
      dab(pen, x, y, size, size, 0);
      if (size > 2.3) glow(pen, x, y, size * 8, "#bcd3ff", 0.5);
    }
  });
  const planet = (
    x: number,
    y: number,
    radius: number,
    colours: readonly string[],
    hasRing: boolean,
  ) => {
    const bands = colours.map(rgbOf);
    const sculpture = new Sculpture().add(
      {
        colour: (px, py, pz) => {
          const at =
            (noise.layered(px / radius + start, py / (radius * 0.3) + pz / radius, 4) +
              py / radius / 3 +
              0.35) *
            (bands.length - 1);
          // Keeps a pair of neighbours when the noise overshoots: with three colours, 1.4 blends
          // the second and third, and -0.2 still starts at the first.
          const from = Math.max(0, Math.min(bands.length - 2, Math.floor(at)));
          return mixRgb(bands[from]!, bands[from + 1]!, soft(0, 1, at - from));
        },
      },
      ball([0, 0, 0], radius),
    );
    if (hasRing)
      sculpture.add(
        {
          colour: (px, _y, pz) =>
            mixRgb(
              rgbOf("#f3dcb8"),
              rgbOf("#a8827a"),
              0.5 + 0.5 * Math.sin(Math.hypot(px, pz) * 0.4),
            ),
        },
        { ...flatRing(radius * 1.4, radius * 1.95) },
      );
    scene.paint(0.1, (pen) => glow(pen, x, y, radius * 2, colours[1]!, 0.5), { shines: true });
    // The sculpture is centred on its own origin, so its foot here is the middle of the planet,
    // where the glow is too.
    place(scene, sculpture, {
      x,
      foot: y,
      depth: 0.96,
      ground: "air",
      size: 1,
      view: { pitch: 0.35, yaw: 0.2 },
      motion: { drift: 1 },
    });
  };
  planet(
    width * dice.between(0.3, 0.7),
    height * dice.between(0.24, 0.36),
    Math.min(width, height) * dice.between(0.15, 0.22),
    dice.pick([
      ["#8a4a3c", "#e8a05f", "#ffe0a8"],
      ["#2f5f8a", "#7fc0d8", "#f0f8f2"],
      ["#5a3a7c", "#c07fb8", "#ffd6d0"],
    ]),
    dice.chance(0.65),
  );
  planet(
    width * dice.pick([0.12, 0.87]),
    height * dice.between(0.5, 0.6),
    48,
    ["#55607a", "#a9b6c8", "#ffffff"],
    false,
  );
  paintMountains(scene, {
    depth: 0.5,
    foot: height * 0.82,
    rise: height * 0.13,
    colour: cloud,
    roughness: 0.8,
  });
  const [shade, sun] = [rgbOf(mix(deep, cloud, 0.5)), rgbOf(mix(cloud, bright, 0.65))];
  // The wavy edge of the ground, level with the mountains' foot so that it meets them. Its crests
  // rise 22 units above that, and the area painted below must start higher still.
  const ground = (x: number) => height * 0.82 + 22 * Math.sin(x / 260 + start);
  scene.paint(0.78, (pen) =>
    texture(
      pen,
      { x: -MARGIN, y: height * 0.78, width: width + 2 * MARGIN, height: height * 0.22 + MARGIN },
      0.6,
      (x, y, out, at) => {
        const rock = (atX: number) => noise.layered(atX / 90, y / 30, 4);
        // The difference between two nearby samples stands for the slope of the rock, so one side
        // of a bump looks lit. Distance below the edge darkens it, by 0.2 at a tenth of the
        // height.
        const lit = 0.55 + (rock(x) - rock(x + 5)) * 7 - (y - ground(x)) / (height * 0.5);
        [out[at], out[at + 1], out[at + 2]] = mixRgb(shade, sun, Math.max(0, Math.min(1, lit)));
        // Clear above the edge and opaque from 3 units below it, which smooths the outline.
        out[at + 3] = 255 * soft(0, 3, y - ground(x));
      },
    ),
  );
  return { foot: scene.low(0.9), depth: 0.95, ground: "land" };
}

function flatRing(inner: number, outer: number) {
  return {
    centre: [0, 0, 0] as const,
    reach: outer,
    // Negative inside and positive outside: the largest of the distances past the thickness, the
    // inner rim and the outer rim. For rims at 140 and 195, x = 170 gives -1.2 * 0.9 = -1.08, and
    // x = 100, in the hole, gives 40 * 0.9 = 36.
    distance(x: number, y: number, z: number) {
      const out = Math.hypot(x, z);
      return Math.max(Math.abs(y) - 1.2, inner - out, out - outer) * 0.9;
    },
  };
}

/** Below the surface, where the light dances. */
export function undersea(scene: Scene): Spot {
  const { dice, width, height, noise } = scene;
  scene.paint(0, (pen) => {
    pen.fillStyle = fade(pen, 0, height, [
      [0, "#a8ecdf"],
      [0.2, "#45b5c4"],
      [0.6, "#1a6a94"],
      [1, "#0b2f5c"],
    ]);
    pen.fillRect(-MARGIN, -MARGIN, width + 2 * MARGIN, height + 2 * MARGIN);
    glow(pen, width * 0.5, -40, height * 0.6, "#f4fff0", 0.9);
  });
  scene.paint(
    0.3,
    (pen) => {
      for (let beam = 0; beam < 11; beam++) {
        const x = width * dice.between(0.1, 0.9);
        // Beams fan out from the middle: one at 0.1 of the width leans left by 0.36 of it, and one
        // in the middle leans to neither side.
        const lean = (x - width / 2) * 0.9;
        const wide = dice.between(10, 60);
        pen.fillStyle = fade(pen, 0, height * 0.85, [
          [0, clear("#d8fff0", 0.2)],
          [1, clear("#d8fff0", 0)],
        ]);
        pen.beginPath();
        pen.moveTo(x, -MARGIN);
        pen.lineTo(x + wide, -MARGIN);
        pen.lineTo(x + wide * 2.6 + lean, height * 0.85);
        pen.lineTo(x - wide + lean, height * 0.85);
        pen.fill();
      }
    },
    { shines: true, drift: 3 },
  );
  for (const [index, colour] of ["#2a7ea0", "#1c5f88", "#143f6c"].entries()) {
    const start = dice.between(0, 99);
    // The outline and the plants share this curve, so that the plants stand on the ridge. The
    // fixed second coordinate makes the noise a line.
    const line = (x: number) =>
      height * (0.76 + index * 0.08) - 120 * noise.layered(x / 190 + start, 4, 4) + 50;
    scene.paint(
      0.3 + index * 0.22,
      (pen) => {
        pen.fillStyle = fade(pen, height * 0.66, height, [
          [0, colour],
          [1, mix(colour, "#061a3c", 0.7)],
        ]);
        pen.beginPath();
        pen.moveTo(-MARGIN, height + MARGIN);
        for (let x = -MARGIN; x <= width + MARGIN; x += 5) pen.lineTo(x, line(x));
        pen.lineTo(width + MARGIN, height + MARGIN);
        pen.fill();
        for (let plant = 0; plant < 16; plant++) {
          const x = dice.between(-30, width + 30);
          // Far plants fade into the colour of their ridge: its share is 0.62, 0.36 and 0.1 from
          // back to front.
          const tone = mix(
            dice.pick(["#e8636f", "#f29a5a", "#b45fa8", "#3fa88c", "#f2c46a"]),
            colour,
            0.62 - index * 0.26,
          );
          const size = (30 + index * 34) * dice.between(0.6, 1.4);
          for (let arm = 0; arm < 9; arm++) {
            const angle = -Math.PI / 2 + (arm - 4) * 0.2;
            pen.strokeStyle = mix(tone, "#ffffff", arm % 3 === 0 ? 0.22 : 0);
            pen.lineWidth = size * 0.1;
            pen.lineCap = "round";
            pen.beginPath();
            pen.moveTo(x, line(x) + 12);
            pen.quadraticCurveTo(
              x + Math.cos(angle) * size * 0.3,
              line(x) - size * 0.6,
              x + Math.cos(angle) * size,
              line(x) + Math.sin(angle) * size * dice.between(0.8, 1.2),
            );
            pen.stroke();
          }
        }
      },
      { sway: height },
    );
  }
  const bubbles = Array.from({ length: 46 }, () => ({
    x: dice.between(0, width),
    y: dice.between(0, height),
    size: dice.between(2, 10),
    pace: dice.between(20, 60),
  }));
  scene.animate(0.7, (pen, seconds) => {
    for (const { x, y, size, pace } of bubbles) {
      // A remainder keeps the sign of its dividend in JavaScript, so the height is added and the
      // remainder taken again. With height 1000, y 100 and pace 50, ten seconds give -400, then
      // 600: the bubble has come back in from below.
      const atY = (((y - seconds * pace) % height) + height) % height;
      pen.strokeStyle = clear("#e4fffa", 0.6);
      pen.lineWidth = 1.4;
      pen.beginPath();
      pen.arc(x + Math.sin(seconds + y) * 6, atY, size, 0, 7);
      pen.stroke();
    }
  });
  return { foot: height * 0.5, depth: 0.97, ground: "air" };
}

/** A room with a window on whatever the words tell of. */
export function room(scene: Scene, brief: Brief): Spot {
  const { dice, width, height, light } = scene;
  const isDark = light.hour === "night" || light.hour === "dusk" || light.weather === "rain";
  const wall = dice.pick(
    isDark
      ? ["#a0765e", "#7c6a7e", "#5f7678", "#8a6a54"]
      : ["#f2dcc0", "#d9e2d4", "#f0d4cc", "#d6e0ea"],
  );
  const floor = height * 0.8;
  // Gives the colour as it looks in this room: lit 0 is full shade and 1 full light, warm as from
  // a lamp in the dark and whitish by day.
  const dim = (colour: string, lit: number) =>
    isDark
      ? mix(mix(colour, "#2a2038", 0.5), mix(colour, "#ffc985", 0.35), lit)
      : mix(mix(colour, light.shade, 0.3), mix(colour, "#ffffff", 0.25), lit);
  const panes = {
    x: width * dice.pick([0.1, 0.4]),
    y: height * 0.13,
    width: width * 0.5,
    height: height * 0.42,
  };
  // The table takes the side that the window leaves free, and the plant the other: a window from
  // 0.1 to 0.6 puts them at 0.8 and 0.2.
  const side = panes.x < width * 0.2 ? 0.8 : 0.2;
  // The view is a scene of its own, with as many pixels as the window will fill in the finished
  // picture, so that it needs no enlarging. It shares the dice, so its draws belong to the same
  // sequence.
  const outside = new Scene(
    { width: Math.ceil(panes.width * scene.scale), height: Math.ceil(panes.height * scene.scale) },
    lightAt(light.hour, light.weather, dice),
    dice,
  );
  // The first match wins, so words that name both the sea and a mountain give the sea.
  const view = /海|港/.test(brief.words)
    ? sea
    : /山|乡|村|田/.test(brief.words)
      ? dice.pick([lake, meadow])
      : dice.pick([skyline, meadow, lake]);
  view(outside, brief);
  const picture = still(outside);
  scene.paint(0.3, (pen) => {
    const shade = pen.createRadialGradient(
      width * 0.5,
      height * 0.4,
      40,
      width * 0.5,
      height * 0.4,
      height * 0.75,
    );
    shade.addColorStop(0, dim(wall, 0.95));
    shade.addColorStop(1, dim(wall, 0.05));
    pen.fillStyle = shade;
    pen.fillRect(-MARGIN, -MARGIN, width + 2 * MARGIN, height + 2 * MARGIN);
    pen.drawImage(picture, panes.x, panes.y, panes.width, panes.height);
    const frame = dim("#f6ead6", 0.75);
    pen.strokeStyle = frame;
    pen.lineWidth = 15;
    pen.strokeRect(panes.x, panes.y, panes.width, panes.height);
    pen.lineWidth = 7;
    pen.beginPath();
    pen.moveTo(panes.x + panes.width / 2, panes.y);
    pen.lineTo(panes.x + panes.width / 2, panes.y + panes.height);
    pen.moveTo(panes.x, panes.y + panes.height * 0.36);
    pen.lineTo(panes.x + panes.width, panes.y + panes.height * 0.36);
    pen.stroke();
    pen.fillStyle = dim("#f6ead6", 0.95);
    pen.fillRect(panes.x - 22, panes.y + panes.height + 2, panes.width + 44, 17);
    pen.fillStyle = clear("#1d1428", 0.25);
    pen.fillRect(panes.x - 18, panes.y + panes.height + 19, panes.width + 36, 8);
    // Each curtain is eight folds, 10 units apart, and covers about 46 units of the window and 34
    // of the wall. The extra half unit of width lets folds overlap without a seam.
    for (const x of [panes.x - 34, panes.x + panes.width - 46]) {
      for (let fold = 0; fold < 8; fold++) {
        pen.fillStyle = dim(
          dice.chance(0.5) ? "#e9a58c" : "#dd927b",
          0.25 + 0.65 * ((fold % 2) + dice.between(-0.2, 0.2)),
        );
        pen.fillRect(x + fold * 10, panes.y - 26, 10.5, panes.height + 120);
      }
    }
    for (let row = 0; row < 16; row++) {
      // Boards start 3.2 units apart by the wall and about 25 at the last, which gives the floor
      // its perspective. Each is 60 high, and the next one covers the surplus.
      const y = floor + row ** 1.6 * 3.2;
      pen.fillStyle = dim(dice.pick(["#b98458", "#a87449", "#c59164"]), 0.25 + 0.5 * dice.roll());
      pen.fillRect(-MARGIN, y, width + 2 * MARGIN, 60);
    }
    pen.fillStyle = dim("#f6ead6", 0.5);
    pen.fillRect(-MARGIN, floor - 18, width + 2 * MARGIN, 18);
  });
  // In the dark the light comes from the side of the table lamp, and by day from the middle of the
  // window.
  const indoors: Light = isDark
    ? {
        ...light,
        sun: "#ffdcae",
        shade: "#6f587c",
        haze: "#6f5a6c",
        hour: "dusk",
        from: { x: side, y: 0.5 },
      }
    : {
        ...light,
        sun: "#fff6e6",
        shade: "#a8a0b8",
        haze: "#e8ddd4",
        from: { x: panes.x / width + 0.25, y: 0.3 },
      };
  if (/书/.test(brief.words))
    shelves(scene, panes.x > width * 0.2 ? [0.03, 0.34] : [0.66, 0.97], floor, dim);
  const furniture = new Sculpture();
  const books = ["#c94f42", "#e0a43f", "#3f7a78", "#4b5f92", "#f2e6d2", "#8a5a7c"];
  furniture.add("#8a5a3c", block([0, 84, 0], [86, 5, 34], 2));
  for (const x of [-74, 74])
    for (const z of [-24, 24]) furniture.add("#74482f", rod([x, 80, z], [x * 1.04, 0, z], 4.6));
  for (let book = 0; book < 5; book++)
    furniture.add(
      dice.pick(books),
      block([-46 + dice.between(-3, 3), 93 + book * 8, 2], [22, 3.6, 15], 1),
    );
  furniture
    .add("#e7d9c2", drum([52, 92, 0], 13, 3, 1))
    .add("#c79a55", rod([52, 92, 0], [52, 146, 0], 2.6))
    .add({ colour: "#ffdf9f", glow: isDark ? 1 : 0.2 }, drum([52, 160, 0], 30, 17, 2, 18))
    .add("#fbf5ea", drum([8, 97, 12], 9, 8, 2))
    .lamp([52, 155, 0], 330, "#ffc477");
  place(scene, furniture, {
    x: width * side,
    foot: floor + height * 0.055,
    depth: 0.92,
    ground: "land",
    light: indoors,
    size: 1.65,
    view: { yaw: 0.25, pitch: 0.16 },
  });
  const plant = new Sculpture().add("#d98f5c", drum([0, 24, 0], 20, 24, 3, 27));
  for (let leaf = 0; leaf < 17; leaf++) {
    // Lower leaves reach far out and higher ones stay close: the tips go from 66 units out at
    // height 90 to about 40 at 186.
    const [turn, rise] = [leaf * 2.4, 60 + leaf * 6];
    const tip = [
      Math.sin(turn) * (66 - leaf * 1.6),
      rise + 30,
      Math.cos(turn) * (66 - leaf * 1.6),
    ] as const;
    plant.add(leaf % 3 ? "#4f8f5a" : "#7ab56a", rod([0, 46, 0], tip, 2, 9), 2);
  }
  place(scene, plant, {
    x: width * (1 - side),
    foot: floor + height * 0.05,
    depth: 0.92,
    ground: "land",
    light: indoors,
    size: 1.5,
  });
  if (!isDark)
    scene.paint(
      0.93,
      (pen) => {
        pen.fillStyle = clear("#fff3cf", 0.22);
        pen.beginPath();
        pen.moveTo(panes.x + 60, floor);
        pen.lineTo(panes.x + panes.width * 0.9, floor);
        pen.lineTo(panes.x + panes.width * 1.15, height + MARGIN);
        pen.lineTo(panes.x + 150, height + MARGIN);
        pen.fill();
      },
      { shines: true },
    );
  // The spot carries the indoor light, so that figures aren't lit like the view outside.
  return { foot: scene.low(0.95), depth: 0.96, ground: "land", light: indoors };
}

/** A wall of books. */
function shelves(
  scene: Scene,
  [from, to]: readonly [number, number],
  floor: number,
  dim: (colour: string, lit: number) => string,
): void {
  const { dice, width, height } = scene;
  const [left, right, top] = [from * width, to * width, height * 0.12];
  const rows = 6;
  const high = (floor - top) / rows;
  scene.paint(0.4, (pen) => {
    pen.fillStyle = dim("#6f452f", 0.25);
    pen.fillRect(left - 9, top - 9, right - left + 18, floor - top + 9);
    for (let row = 0; row < rows; row++) {
      const foot = top + (row + 1) * high;
      pen.fillStyle = dim("#4a2d22", 0.15);
      pen.fillRect(left, foot - high, right - left, high - 8);
      // Moves on by each book's thickness. The last may end up to 3 units past the right edge,
      // which the 9 units of the case's rim take in.
      for (let x = left + 3; x < right - 16;) {
        const thick = dice.between(8, 19);
        const tall = high * dice.between(0.55, 0.82);
        if (dice.chance(0.9)) {
          const cover = dice.pick([
            "#c94f42",
            "#e0a43f",
            "#3f7a78",
            "#4b5f92",
            "#f2e6d2",
            "#8a5a7c",
            "#7fa06a",
          ]);
          pen.fillStyle = dim(cover, dice.between(0.4, 0.8));
          pen.fillRect(x, foot - 8 - tall, thick, tall);
          pen.fillStyle = dim("#fff2d0", 0.6);
          pen.fillRect(x + 2, foot - 8 - tall * 0.8, thick - 4, 3);
        }
        x += thick + 1;
      }
      pen.fillStyle = dim("#a06b48", 0.8);
      pen.fillRect(left - 4, foot - 8, right - left + 8, 8);
    }
  });
}

/** Nothing but light and a colour, for portraits and things on a table. */
export function backdrop(scene: Scene): Spot {
  const { dice, width, height, light } = scene;
  const [pale, deep] =
    light.hour === "night"
      ? dice.pick([
          ["#4a5a9c", "#141a3c"],
          ["#7a4a7c", "#1f1230"],
          ["#3a7a80", "#0c2430"],
        ] as const)
      : dice.pick([
          ["#ffe3cf", "#e59a82"],
          ["#dcebe6", "#7fb0ad"],
          ["#f4e2f0", "#a98fc4"],
          ["#fff0c9", "#e5b15a"],
          ["#dfeaf6", "#7f9fc8"],
          ["#f7d9d6", "#c9656a"],
        ] as const);
  scene.paint(0, (pen) => {
    const wall = pen.createRadialGradient(
      light.from.x * width,
      height * 0.34,
      30,
      width / 2,
      height * 0.5,
      Math.max(width, height) * 0.72,
    );
    wall.addColorStop(0, pale);
    wall.addColorStop(1, deep);
    pen.fillStyle = wall;
    pen.fillRect(-MARGIN, -MARGIN, width + 2 * MARGIN, height + 2 * MARGIN);
  });
  scene.paint(0.1, (pen) => {
    const radius = Math.min(width, height) * dice.between(0.34, 0.42);
    const disc = fade(pen, height * 0.42 - radius, height * 0.42 + radius, [
      [0, clear(mix(pale, "#ffffff", 0.6), 0.95)],
      [1, clear(pale, 0.25)],
    ]);
    pen.fillStyle = disc;
    dab(pen, width / 2, height * 0.44, radius, radius, 0);
  });
  // Light that falls in through a window nobody sees.
  const slope = light.from.x < 0.5 ? 0.35 : -0.35;
  const pane = Math.min(width, height) * 0.2;
  const [cornerX, cornerY] = [width * dice.between(0.15, 0.45), height * dice.between(0.06, 0.3)];
  scene.paint(0.2, (pen) => {
    // A filter's radius counts in pixels and not in the scene's units, hence the scale, and it
    // never drops below 1.
    pen.filter = `blur(${Math.max(1, Math.round(6 * scene.scale))}px)`;
    // Shears the panes: 100 units to the right move a point 35 down, or 35 up if the light is on
    // the right.
    pen.transform(1, slope, 0, 1, cornerX, cornerY);
    pen.fillStyle = clear(mix(pale, "#fffbe8", 0.7), light.hour === "night" ? 0.12 : 0.34);
    // Panes are smaller than their steps, 1 to 1.1 across and 1.22 to 1.35 down, so bars remain
    // between them.
    for (let row = 0; row < 3; row++)
      for (let column = 0; column < 2; column++)
        pen.fillRect(column * pane * 1.1, row * pane * 1.35, pane, pane * 1.22);
  });
  // What stands here is lit as on a clear day even at night, with shadows that take up the
  // backdrop's colour.
  const gentle: Light = {
    ...light,
    sun: "#fff4e4",
    shade: mix(deep, "#b9a9c8", 0.55),
    haze: pale,
    hour: "day",
    weather: "clear",
  };
  return { foot: height * 0.86, depth: 1, ground: "land", light: gentle };
}
