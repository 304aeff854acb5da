/*
 * Paints three town views: a street between towers, a city seen over a railing, and a canal lined
 * with houses. Each exported painter lays down the sky at its horizon first, adds layers in which
 * a greater depth means nearer, and returns the spot where somebody has room. Towers and signs are
 * drawn flat with the pen, while canal houses and the bridge are solids, built as sculptures and
 * then placed. Night, dusk and rain all count as dark, which decides about lit windows, lanterns
 * and neon.
 */
import { fade, glow } from "../brushes";
import { clear, mix, rgbOf, soft, mixRgb } from "../colour";
import type { Brief } from "../Brief";
import { drawTree, leavesOf, paintMist, paintMountains } from "../land";
import { MARGIN, type Pen, type Scene } from "../Scene";
import { Sculpture } from "../Sculpture";
import { block, drum, gable, houseBody, ball, rod, turned, without, within } from "../solids";
import { place, type Spot } from "../stage";
import { paintWater } from "../water";
import { sky } from "./nature";

const NEON = ["#ff4f8b", "#35d0ff", "#ffd24a", "#a86bff", "#3cf0b4", "#ff7a45"];
const BRIGHT = ["#d9b49a", "#e6d3b8", "#a9bccb", "#c98f78", "#8fb0a8"];
const WALLS = ["#5a6a86", "#7a6a84", "#8a7468", "#54748a", "#6b6f80"];

interface Tower {
  readonly x: number;
  readonly top: number;
  readonly width: number;
  readonly foot: number;
}

/** A block of flats or offices, some of its windows lit. */
function drawTower(pen: Pen, scene: Scene, { x, top, width, foot }: Tower, depth: number): void {
  const { dice, light } = scene;
  const isDark = light.hour === "night" || light.hour === "dusk" || light.weather === "rain";
  const wall = dice.pick(isDark ? WALLS : BRIGHT);
  // Light from the left, say at x = 0.2, gives 1 and puts the 0.75 tone on the left edge and 0.12
  // on the right. From 0.5 on, the two swap.
  const side = light.from.x < 0.5 ? 1 : -1;
  const skin = pen.createLinearGradient(x, 0, x + width, 0);
  skin.addColorStop(side > 0 ? 0 : 1, scene.tone(wall, depth, 0.75));
  skin.addColorStop(side > 0 ? 1 : 0, scene.tone(wall, depth, 0.12));
  pen.fillStyle = skin;
  pen.fillRect(x, top, width, foot - top);
  pen.fillStyle = scene.tone(mix(wall, "#ffffff", 0.3), depth, 0.9);
  pen.fillRect(x - 2, top - 4, width + 4, 5);
  if (dice.chance(0.5)) {
    pen.fillRect(x + width * 0.3, top - 18, width * 0.26, 16);
    // The mast starts as far above the roof as it is high, so it always ends on the roof: about 50
    // units at depth 0.56.
    pen.fillRect(x + width * 0.7, top - 46 * depth - 24, 1.8, 46 * depth + 24);
  }
  const pane = 5 + depth * 13;
  // At depth 0.56 a pane is 12.28 high, so a tower 210 wide gets floor(210 / 20.9) = 10 columns.
  // The minimum of 2 also keeps the division below from ever meeting zero columns on a narrow
  // tower.
  const columns = Math.max(2, Math.floor(width / (pane * 1.7)));
  const gap = width / columns;
  // Drawn once for the whole tower, so that some buildings look busier than others. By day the
  // chance is 0, and panes take their colour from the sky.
  const busy = isDark ? dice.between(0.3, 0.65) : 0;
  // Stopping one pane short of the foot keeps the lowest row from running past the wall.
  for (let row = top + pane; row < foot - pane; row += pane * 1.75)
    for (let column = 0; column < columns; column++) {
      const isLit = dice.chance(busy);
      pen.fillStyle = isLit
        ? clear(dice.pick(["#ffd98a", "#ffc66b", "#fff0c4", "#9fe0ff"]), dice.between(0.65, 1))
        : clear(
            isDark
              ? scene.tone("#1f2740", depth, 0.2)
              : mix(light.sky[1]!, "#ffffff", dice.between(0.1, 0.5)),
            0.7,
          );
      // A pane fills 60% of its column, with 20% of wall left on either side.
      pen.fillRect(x + gap * column + gap * 0.2, row, gap * 0.6, pane);
    }
}

/** A sign that hangs from a house; its letters are only hinted at. */
function drawSign(
  pen: Pen,
  scene: Scene,
  x: number,
  y: number,
  width: number,
  height: number,
): void {
  const { dice } = scene;
  const colour = dice.pick(NEON);
  pen.fillStyle = clear("#171226", 0.9);
  pen.fillRect(x, y, width, height);
  pen.strokeStyle = colour;
  pen.lineWidth = width * 0.06;
  pen.strokeRect(x + width * 0.08, y + width * 0.08, width * 0.84, height - width * 0.16);
  const letter = width * 0.56;
  pen.lineWidth = width * 0.065;
  pen.strokeStyle = mix(colour, "#ffffff", 0.6);
  // A board 50 wide and 150 high holds three letters of 28: they start 12, 48.4 and 84.8 below its
  // top. A fourth at 121.2 would reach past the limit of 145.
  for (let top = y + width * 0.24; top + letter < y + height - width * 0.1; top += letter * 1.3) {
    const left = x + width * 0.22;
    // Takes its points as fractions of the letter's square, so that the same strokes fit a sign of
    // any size.
    const stroke = (fromX: number, fromY: number, toX: number, toY: number) => {
      pen.beginPath();
      pen.moveTo(left + fromX * letter, top + fromY * letter);
      pen.lineTo(left + toX * letter, top + toY * letter);
      pen.stroke();
    };
    for (const level of [0.08, 0.42, 0.78])
      if (dice.chance(0.75)) stroke(dice.between(0, 0.2), level, dice.between(0.8, 1), level);
    // The upright is the one stroke that doesn't depend on chance, so no letter stays blank.
    stroke(0.5, 0, 0.5, 0.95);
    if (dice.chance(0.6)) stroke(0.46, 0.42, 0.05, 1);
    if (dice.chance(0.6)) stroke(0.54, 0.42, 0.95, 1);
  }
}

/** A street between towers, which shines when it is wet or dark. */
export function street(scene: Scene, { words, season }: Brief): Spot {
  const { dice, width, height, light } = scene;
  const horizon = height * 0.66;
  const isDark = light.hour === "night" || light.hour === "dusk" || light.weather === "rain";
  // At night the appended character matches the pattern by itself, so a clear or rainy night has
  // neon whatever the brief says. At dusk, or in rain by day, one of the words must occur in the
  // brief.
  const hasNeon =
    isDark && /霓虹|赛博|夜|街|巷|灯|科幻|未来/.test(words + (light.hour === "night" ? "夜" : ""));
  sky(scene, horizon, isDark ? 1 : 3);
  for (const [index, depth] of [0.14, 0.26, 0.4, 0.56].entries()) {
    const isFar = index < 2;
    const wide = [46, 74, 130, 210][index]!;
    scene.paint(depth, (pen) => {
      const towers: Tower[] = [];
      // Nearer rows start farther from the middle, which opens the street towards the viewer. The
      // farthest row starts at 0, so its two halves meet and close the view.
      const gap = [0, 0.12, 0.24, 0.36][index]!;
      for (const side of [-1, 1])
        for (let out = gap * width * dice.between(0.85, 1.1); out < width * 0.62;) {
          const own = wide * dice.between(0.7, 1.25);
          const high =
            height * (isFar ? dice.between(0.12, 0.36) : dice.between(0.34, 0.6)) + index * 26;
          // On the left the tower's own width comes off too, since x is its left edge. In a
          // picture 1000 wide, out = 100 and own = 50 give 600 to 650 on the right and 350 to 400
          // on the left.
          towers.push({
            x: width / 2 + (side > 0 ? out : -out - own),
            top: horizon - high,
            width: own,
            foot: horizon + 8 + index * 7,
          });
          out += own + dice.between(0, 8);
        }
      for (const tower of towers) drawTower(pen, scene, tower, depth);
      if (!isFar) {
        for (const { x, width: own, foot } of towers) {
          pen.fillStyle = isDark
            ? clear(dice.pick(["#ffd58a", "#ffb870", "#ffe6b8"]), 0.92)
            : scene.tone("#dfe8ea", depth, 0.6);
          pen.fillRect(x + own * 0.08, foot - 34 * depth - 16, own * 0.84, 34 * depth + 12);
          const [awning, white] = [
            scene.tone(dice.pick(["#d9503f", "#3f8a7a", "#e0a040"]), depth, 0.8),
            scene.tone("#fff6e6", depth, 0.8),
          ];
          // Twelve stripes of 0.075 cover 0.9 of the front, which leaves 0.05 free at each end.
          for (let stripe = 0; stripe < 12; stripe++) {
            pen.fillStyle = stripe % 2 ? awning : white;
            pen.fillRect(
              x + own * (0.05 + stripe * 0.075),
              foot - 34 * depth - 24,
              own * 0.075,
              15 * depth + 4,
            );
          }
        }
        if (hasNeon)
          for (const { x, width: own, top, foot } of towers)
            for (let sign = 0; sign < 2; sign++) {
              const board = (22 + index * 12) * dice.between(0.8, 1.2);
              const isRight = x > width / 2;
              const high = board * dice.between(2.2, 4.6);
              // The board hangs on the tower's side towards the street, with 55% of its width
              // sticking out beyond the wall. The limits of 60 and 80 keep it from starting higher
              // than 60, even on a tower that reaches the top of the picture.
              drawSign(
                pen,
                scene,
                isRight ? x - board * 0.55 : x + own - board * 0.45,
                dice.between(Math.max(60, top + 20), Math.max(80, foot - high - 70)),
                board,
                high,
              );
            }
      }
    });
    // The extra 0.02 puts the mist in front of this row but still behind the next, whose depth is
    // at least 0.12 greater.
    if (isFar) paintMist(scene, depth + 0.02, horizon - 10, 150, 0.75);
  }
  if (hasNeon)
    scene.paint(
      0.56,
      (pen) => {
        // Keeps the coloured light to the outer 30% on each side, where the signs are, and leaves
        // the middle of the street free.
        for (let spot = 0; spot < 12; spot++)
          glow(
            pen,
            width * (dice.chance(0.5) ? dice.between(0, 0.3) : dice.between(0.7, 1)),
            dice.between(height * 0.25, horizon),
            dice.between(90, 210),
            dice.pick(NEON),
            0.34,
          );
      },
      { shines: true },
    );
  const leaves = leavesOf(scene, season);
  for (const [depth, out, high] of [
    [0.46, 0.26, 130],
    [0.58, 0.42, 270],
  ] as const)
    scene.paint(
      depth,
      (pen) => {
        // Places the pair evenly about the middle: 0.26 puts the trees at 24% and 76% of the
        // width, 0.42 at 8% and 92%.
        for (const side of [-1, 1])
          drawTree(
            pen,
            scene,
            width * (0.5 + side * out),
            horizon + 22 + depth * 20,
            high,
            depth,
            leaves,
          );
      },
      { sway: horizon },
    );
  // Darkness alone is enough for the shining surface, even in clear weather. The dry paving below
  // needs both daylight and a clear sky.
  const isWet = isDark || light.weather !== "clear";
  if (isWet)
    paintWater(scene, horizon + 30, "#3b4256", { roughness: 0.3, depth: 0.6, isStreet: true });
  else
    scene.paint(0.6, (pen) => {
      pen.fillStyle = fade(pen, horizon, height, [
        [0, scene.tone("#c9c4ba", 0.5, 0.7)],
        [1, scene.tone("#a5a3a3", 0.8, 0.5)],
      ]);
      pen.fillRect(-MARGIN, horizon + 20, width + 2 * MARGIN, height);
      // The lines fan out from 40 apart near the horizon to 420 apart at the bottom. The one with
      // index 4 stays upright in the middle and gives the vanishing direction.
      for (let line = 0; line < 9; line++) {
        pen.strokeStyle = clear(scene.tone("#77757c", 0.7, 0.2), 0.35);
        pen.lineWidth = 2;
        pen.beginPath();
        pen.moveTo(width / 2 + (line - 4) * 40, horizon + 22);
        pen.lineTo(width / 2 + (line - 4) * 420, height + MARGIN);
        pen.stroke();
      }
      for (let index = 0; index < 7; index++) {
        // The square spreads the marks out towards the viewer: they start 34, 43, 70, 115, 178,
        // 259 and 358 below the horizon, and grow from 16 to 52 in width.
        const y = horizon + 34 + index ** 2 * 9;
        pen.fillStyle = clear("#ffffff", 0.5);
        pen.fillRect(width / 2 - 8 - index * 3, y, 16 + index * 6, 5 + index * 3);
      }
    });
  return { foot: scene.low(0.92), depth: 0.82, ground: "land" };
}

/** The city from a roof. */
export function skyline(scene: Scene): Spot {
  const { dice, width, height } = scene;
  const horizon = height * 0.74;
  sky(scene, horizon, 3);
  for (const [index, depth] of [0.12, 0.24, 0.38].entries()) {
    scene.paint(depth, (pen) => {
      for (let x = -MARGIN; x < width + MARGIN;) {
        const own = [38, 62, 104][index]! * dice.between(0.7, 1.3);
        // The greatest height falls from 0.3 of the picture in the farthest row to 0.2 in the
        // nearest, so that far towers can still rise above near ones. All of them reach down to
        // the bottom, which leaves no gap above the roof's edge.
        drawTower(
          pen,
          scene,
          {
            x,
            width: own,
            top: horizon - height * dice.between(0.07, 0.3 - index * 0.05),
            foot: height,
          },
          depth,
        );
        // Neighbours may overlap by up to 4 units. As a tower is at least 26.6 wide, x still grows
        // each time and the loop ends.
        x += own + dice.between(-4, 6);
      }
    });
    paintMist(scene, depth + 0.02, horizon, 150, 0.9);
  }
  const edge = scene.low(0.86);
  scene.paint(0.78, (pen) => {
    pen.fillStyle = fade(pen, edge - 40, height, [
      [0, scene.tone("#b9aca6", 0.8, 0.8)],
      [0.25, scene.tone("#8d828a", 0.8, 0.4)],
      [1, scene.tone("#6d6472", 0.8, 0.2)],
    ]);
    pen.fillRect(-MARGIN, edge, width + 2 * MARGIN, height);
    pen.fillStyle = scene.tone("#e0d3c8", 0.8, 0.9);
    pen.fillRect(-MARGIN, edge - 12, width + 2 * MARGIN, 16);
    pen.fillStyle = scene.tone("#4a4552", 0.8, 0.2);
    // The posts run from 92 to 10 above the edge, so the ledge, painted before, lies behind their
    // feet and the top rail covers their upper ends.
    for (let x = -MARGIN; x < width + MARGIN; x += 96) pen.fillRect(x, edge - 92, 5, 82);
    pen.fillRect(-MARGIN, edge - 94, width + 2 * MARGIN, 6);
    pen.fillRect(-MARGIN, edge - 54, width + 2 * MARGIN, 3);
  });
  return { foot: scene.low(0.945), depth: 0.84, ground: "land" };
}

/** A white house with a dark roof, as they stand along old canals. */
function townHouse(scene: Scene, floors: number): Sculpture {
  const { light } = scene;
  const isLit = light.hour === "night" || light.hour === "dusk" || light.weather === "rain";
  const [own, dark] = [rgbOf("#59606e"), rgbOf("#343a48")];
  // One floor is 74 high. The loop below uses the same number to place its windows, so both must
  // change together.
  const high = floors * 74;
  const pane = { colour: isLit ? "#ffc873" : "#7a6152", glow: isLit ? 0.95 : 0 };
  const sculpture = new Sculpture()
    .add("#f3eee4", houseBody([0, 0, 0], 90, high, 60, 46))
    .add(
      { colour: (x) => mixRgb(own, dark, soft(-0.1, 0.5, Math.sin(x * 0.62))) },
      gable([0, high - 2, 0], 98, 76, 58, 4),
    )
    .add("#3a404d", rod([-98, high + 56, 0], [98, high + 56, 0], 5))
    .add("#8b8378", block([0, 6, 0], [92, 6, 62], 1));
  for (let floor = 0; floor < floors; floor++)
    for (const x of [-56, 0, 56]) {
      const y = floor * 74 + 42;
      // The middle opening on the ground floor is the door, so a house with two floors has five
      // windows.
      if (floor === 0 && x === 0) {
        sculpture.add("#6b4232", block([0, 30, 60], [17, 28, 3], 1));
        continue;
      }
      // Frame, pane and bars are centred at 60, 62 and 65, each farther out than the last, so that
      // none disappears inside the one before.
      sculpture
        .add("#6b4232", block([x, y, 60], [18, 19, 3], 1))
        .add(pane, block([x, y, 62], [14, 15, 2.6]));
      for (const bar of [-5, 5]) sculpture.add("#6b4232", block([x + bar, y, 65], [0.9, 15, 0.8]));
    }
  for (const x of [-28, 28])
    sculpture
      .add({ colour: "#e8402f", glow: isLit ? 0.95 : 0.1 }, ball([x, 62, 74], [8.5, 10, 8.5]))
      .add("#f0c050", rod([x, 51, 74], [x, 42, 74], 1.6));
  if (isLit)
    sculpture
      .lamp([-28, 62, 74], 80, "#ff6a40")
      .lamp([28, 62, 74], 80, "#ff6a40")
      .lamp([0, 50, 70], 170);
  return sculpture;
}

/**
 * Cuts the bridge from two drums lying on their sides. The outer one has a radius of 170 around y
 * = -70, which puts the crown at 100; the inner one, with 66 around the origin, leaves the opening
 * for the canal.
 */
function archBridge(): Sculpture {
  const [stone, joint] = [rgbOf("#c4bbab"), rgbOf("#8f8779")];
  const masonry = {
    // The flat joints come where sin(y * 0.5) peaks, every 12.6 units, close to the 12.5 used to
    // count the courses. Upright joints recur every 26.2 units, and each course shifts them by 2 /
    // 0.24 = 8.3, so that they don't line up with those of the next.
    colour: (x: number, y: number) =>
      mixRgb(
        stone,
        joint,
        Math.max(
          soft(0.9, 0.98, Math.sin(y * 0.5)),
          soft(0.94, 0.99, Math.sin(x * 0.24 + Math.floor(y / 12.5) * 2)),
        ),
      ),
  };
  const body = within(
    turned(drum([0, -70, 0], 170, 34), [0, -70, 0], { pitch: Math.PI / 2 }),
    block([0, 60, 0], [170, 60, 40]),
  );
  // Longer than the body, 60 against 34, so that the opening goes right through both faces.
  const arch = turned(drum([0, 0, 0], 66, 60), [0, 0, 0], { pitch: Math.PI / 2 });
  // These two fields follow the spread and so replace any that the cut shape brings along. They
  // need adjusting when the bridge changes size.
  const sculpture = new Sculpture().add(masonry, {
    ...without(body, arch),
    centre: [0, 50, 0],
    reach: 185,
  });
  for (let post = -5; post <= 5; post++) {
    const x = post * 26;
    // Follows the outer circle, so the posts stand on the curve: y is 100 in the middle and about
    // 39.5 at x = 130. The root needs x to stay within 170.
    const y = Math.sqrt(170 * 170 - x * x) - 70;
    sculpture.add("#d8d0c2", block([x, y + 10, 34], [4, 12, 4], 1));
  }
  return sculpture;
}

/** Houses on both sides of a canal that leads to a bridge. */
export function canal(scene: Scene, { season }: Brief): Spot {
  const { dice, width, height } = scene;
  const horizon = height * 0.6;
  sky(scene, horizon, 2);
  paintMountains(scene, {
    depth: 0.14,
    foot: horizon + 6,
    rise: height * 0.16,
    colour: "#6f8a90",
    roughness: 0.3,
  });
  // Built once and shared by all six placements below, which differ in size, place and turn.
  const [low, high] = [townHouse(scene, 1), townHouse(scene, 2)];
  const leaves = leavesOf(scene, season);
  place(scene, archBridge(), {
    x: width * 0.5,
    foot: horizon + 30,
    depth: 0.3,
    ground: "air",
    size: width * 0.0016,
    view: { pitch: 0.06 },
  });
  for (const [index, size] of [0.62, 0.95, 1.5].entries()) {
    const depth = 0.26 + index * 0.13;
    for (const side of [-1, 1]) {
      // Pictures wider than 1350 enlarge the houses, so 2700 doubles them; narrower ones don't
      // shrink them.
      const scale = size * Math.max(1, width / 1350) * dice.between(0.92, 1.08);
      const out = width * [0.25, 0.36, 0.5][index]!;
      const foot = horizon + [18, 38, 78][index]!;
      const x = width / 2 + side * out;
      place(scene, dice.chance(0.6) ? high : low, {
        x,
        foot,
        depth,
        ground: "air",
        size: scale,
        view: { yaw: side * 0.62, pitch: 0.1 },
      });
      // Only the middle pair gets trees. Subtracting the side moves each one towards the canal,
      // 120 from the house's centre and so clear of its wall, and the added depth puts it just in
      // front.
      if (index === 1)
        scene.paint(
          depth + 0.01,
          (pen) =>
            drawTree(pen, scene, x - side * scale * 120, foot + 4, 150 * scale, depth, leaves),
          { sway: foot },
        );
    }
  }
  paintWater(scene, horizon + 34, "#3f7f7c", { roughness: 0.5, depth: 0.6 });
  const edge = scene.low(0.885);
  scene.paint(0.76, (pen) => {
    pen.fillStyle = fade(pen, edge, height, [
      [0, scene.tone("#b9b0a2", 0.8, 0.75)],
      [1, scene.tone("#8d857c", 0.8, 0.3)],
    ]);
    pen.fillRect(-MARGIN, edge, width + 2 * MARGIN, height);
    for (let row = 0; row < 7; row++)
      for (let slab = 0; slab < 16; slab++) {
        // Rows start 0, 17, 44, 81, 128, 185 and 252 below the edge. The slabs grow more slowly,
        // from 9 to 39 in height, so the joints widen towards the viewer as well.
        const y = edge + row * (12 + row * 5);
        const wide = 90 + row * 22;
        pen.fillStyle = clear(
          scene.tone(dice.pick(["#cfc6b8", "#a79e92", "#b7ada0"]), 0.8, dice.between(0.2, 0.9)),
          0.75,
        );
        // Every other row moves left by half a slab, so that the joints of neighbouring rows are
        // staggered.
        pen.beginPath();
        pen.roundRect(
          slab * wide - MARGIN - (row % 2) * wide * 0.5,
          y + 2,
          wide - 4,
          9 + row * 5,
          4,
        );
        pen.fill();
      }
    pen.fillStyle = scene.tone("#e2dacb", 0.8, 0.95);
    pen.fillRect(-MARGIN, edge - 5, width + 2 * MARGIN, 8);
  });
  // Besides the spot on the quay, this place offers one on the water, 62% of the way from the
  // horizon to the quay's edge.
  return {
    foot: scene.low(0.95),
    depth: 0.82,
    ground: "land",
    water: { foot: horizon + (edge - horizon) * 0.62, depth: 0.66 },
  };
}
