/*
 * Paints a canal between two rows of houses, with an arched bridge behind and a paved bank in
 * front. Houses and bridge are built as solid models and then placed with a size and a view; sky,
 * hills, water and paving are painted flat. Layers run from far to near, so the water comes after
 * the houses and the bank after the water. The result holds a spot on the bank and a second one on
 * the water.
 */
import type { Brief } from "../Brief";
import { MARGIN, Scene } from "../Scene";
import { Sculpture } from "../Sculpture";
import { fade } from "../brushes";
import { clear, mixRgb, rgbOf, soft } from "../colour";
import { drawTree, leavesOf, paintMountains } from "../land";
import { ball, block, drum, gable, houseBody, rod, turned, within, without } from "../solids";
import { type Spot, place } from "../stage";
import { paintWater } from "../water";
import { sky } from "./growth";

/**
 * Builds a house from the ground up, 74 units for each floor, with three openings to a floor.
 * Windows and lanterns glow at dusk, at night and in rain.
 */
function townHouse(scene: Scene, floors: number): Sculpture {
  const { light } = scene;
  const isLit = light.hour === "night" || light.hour === "dusk" || light.weather === "rain";
  const [own, dark] = [rgbOf("#59606e"), rgbOf("#343a48")];
  const high = floors * 74;
  const pane = { colour: isLit ? "#ffc873" : "#7a6152", glow: isLit ? 0.95 : 0 };
  // The roof starts 2 units below the top of the walls, so no seam shows between them.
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
      // The middle opening on the ground floor is the door and gets no window.
      if (floor === 0 && x === 0) {
        sculpture.add("#6b4232", block([0, 30, 60], [17, 28, 3], 1));
        continue;
      }
      // The pane is smaller than its frame and set further out, so the frame shows around it as a
      // border.
      sculpture
        .add("#6b4232", block([x, y, 60], [18, 19, 3], 1))
        .add(pane, block([x, y, 62], [14, 15, 2.6]));
      for (const bar of [-5, 5]) sculpture.add("#6b4232", block([x + bar, y, 65], [0.9, 15, 0.8]));
    }
  for (const x of [-28, 28])
    sculpture
      .add({ colour: "#e8402f", glow: isLit ? 0.95 : 0.1 }, ball([x, 62, 74], [8.5, 10, 8.5]))
      .add("#f0c050", rod([x, 51, 74], [x, 42, 74], 1.6));
  // Glow alone colours the lanterns and panes; the lamps are added to light what is around them,
  // and only when it is dark enough.
  if (isLit)
    sculpture
      .lamp([-28, 62, 74], 80, "#ff6a40")
      .lamp([28, 62, 74], 80, "#ff6a40")
      .lamp([0, 50, 70], 170);
  return sculpture;
}

function archBridge(): Sculpture {
  const [stone, joint] = [rgbOf("#c4bbab"), rgbOf("#8f8779")];
  const masonry = {
    // Draws mortar lines with sine waves. A course is about 12.5 high, the period of sin(y * 0.5),
    // and each course moves the upright joints by 2 radians, about 8 units, so they don't line up.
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
  // The deck is the top of a lying cylinder with its axis 70 below the ground. The block keeps
  // only the part above 0, which peaks at 170 - 70 = 100.
  const body = within(
    turned(drum([0, -70, 0], 170, 34), [0, -70, 0], { pitch: Math.PI / 2 }),
    block([0, 60, 0], [170, 60, 40]),
  );
  const arch = turned(drum([0, 0, 0], 66, 60), [0, 0, 0], { pitch: Math.PI / 2 });
  const sculpture = new Sculpture().add(masonry, {
    ...without(body, arch),
    centre: [0, 50, 0],
    reach: 185,
  });
  for (let post = -5; post <= 5; post++) {
    const x = post * 26;
    // Follows the same circle as the deck, so posts stand on it: height 100 at x 0, about 39.5 at
    // x 130. Change both together.
    const y = Math.sqrt(170 * 170 - x * x) - 70;
    sculpture.add("#d8d0c2", block([x, y + 10, 34], [4, 12, 4], 1));
  }
  return sculpture;
}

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
  // Two models serve all six houses; size, angle and choice vary by placement.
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
      // Houses grow with pictures wider than 1350, doubling at 2700, but don't shrink for narrower
      // ones.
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
      // Trees go with the middle pair, moved from the house towards the water.
      if (index === 1)
        scene.paint(
          depth + 0.01,
          (pen) =>
            drawTree(pen, scene, x - side * scale * 120, foot + 4, 150 * scale, depth, leaves),
          { sway: foot },
        );
    }
  }
  // The water begins at 34 below the horizon, while the two nearer pairs of houses stand at 38 and
  // 78, so their walls reach down past the waterline.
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
        // Rows start at 0, 17, 44, 81 and so on. The growing steps and slabs make the paving seem
        // to come closer.
        const y = edge + row * (12 + row * 5);
        const wide = 90 + row * 22;
        pen.fillStyle = clear(
          scene.tone(dice.pick(["#cfc6b8", "#a79e92", "#b7ada0"]), 0.8, dice.between(0.2, 0.9)),
          0.75,
        );
        pen.beginPath();
        // Every other row is moved by half a slab, so the joints are staggered.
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
  // The water spot lies 62% of the way from the horizon to the bank, at a depth between those two
  // layers.
  return {
    foot: scene.low(0.95),
    depth: 0.82,
    ground: "land",
    water: { foot: horizon + (edge - horizon) * 0.62, depth: 0.66 },
  };
}
