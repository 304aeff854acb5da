/*
 * Paints an interior with a window, curtains, a table with a lamp, and a plant. The view through
 * the window is a complete outdoor scene, rendered separately to a still picture and drawn into
 * the wall. The window's position is chosen first, and the furniture, bookshelves and indoor light
 * are arranged around it. Whether it is dark outside switches the wall colours, the shading and
 * the light source between lamp and daylight. The same indoor light is returned with the spot, so
 * the subject can match the furniture.
 */
import type { Brief } from "../Brief";
import { MARGIN, Scene } from "../Scene";
import { Sculpture } from "../Sculpture";
import { clear, mix } from "../colour";
import { type Light, lightAt } from "../light";
import { still } from "../render";
import { block, drum, rod } from "../solids";
import { type Spot, place } from "../stage";
import { lake } from "./lake";
import { meadow } from "./meadow";
import { sea } from "./sea";
import { skyline } from "./skyline";

export function room(scene: Scene, brief: Brief): Spot {
  const { dice, width, height, light } = scene;
  // Rain counts as dark at any hour, so a rainy day also gets the lamplit version.
  const isDark = light.hour === "night" || light.hour === "dusk" || light.weather === "rain";
  const wall = dice.pick(
    isDark
      ? ["#a0765e", "#7c6a7e", "#5f7678", "#8a6a54"]
      : ["#f2dcc0", "#d9e2d4", "#f0d4cc", "#d6e0ea"],
  );
  const floor = height * 0.8;
  // Shades a colour for this room: 0 gives its darkest version and 1 its brightest. In the dark
  // that runs from a purple shadow to a warm lamp tint, by day from the light's shade colour
  // towards white.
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
  // The table goes opposite the window: a window starting at 0.1 of the width puts it at 0.8, one
  // starting at 0.4 puts it at 0.2.
  const side = panes.x < width * 0.2 ? 0.8 : 0.2;
  // The outdoor scene is sized in output pixels, rounded up to whole numbers, and takes the same
  // hour and weather as the room so that both agree.
  const outside = new Scene(
    { width: Math.ceil(panes.width * scene.scale), height: Math.ceil(panes.height * scene.scale) },
    lightAt(light.hour, light.weather, dice),
    dice,
  );
  // Sea and harbour words are tested before mountain and village words, so a brief with both looks
  // out on the sea. Without either, the view is a random pick.
  const view = /海|港/.test(brief.words)
    ? sea
    : /山|乡|村|田/.test(brief.words)
      ? dice.pick([lake, meadow])
      : dice.pick([skyline, meadow, lake]);
  // The spot that the view returns is dropped, because nobody stands outside. Painting must finish
  // before the still is taken on the next line.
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
    // The picture goes over the wall and under the frame, sill and curtains, which hide its edges.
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
    // Both curtains are about 80 wide, with 34 outside the window and 46 over the glass.
    for (const x of [panes.x - 34, panes.x + panes.width - 46]) {
      for (let fold = 0; fold < 8; fold++) {
        // Odd folds are bright and even ones dark, give or take 0.13, which gives the cloth its
        // pleats.
        pen.fillStyle = dim(
          dice.chance(0.5) ? "#e9a58c" : "#dd927b",
          0.25 + 0.65 * ((fold % 2) + dice.between(-0.2, 0.2)),
        );
        // Folds are 10 apart but 10.5 wide, so the overlap leaves no seam between them.
        pen.fillRect(x + fold * 10, panes.y - 26, 10.5, panes.height + 120);
      }
    }
    // Floorboards start at 0, 3.2, 9.7 and 18.6 below the wall, widening towards the viewer. Each
    // strip is 60 tall, and the next one covers its lower part.
    for (let row = 0, y = floor; y < height + MARGIN; row++, y = floor + row ** 1.6 * 3.2) {
      pen.fillStyle = dim(dice.pick(["#b98458", "#a87449", "#c59164"]), 0.25 + 0.5 * dice.roll());
      pen.fillRect(-MARGIN, y, width + 2 * MARGIN, 60);
    }
    pen.fillStyle = dim("#f6ead6", 0.5);
    pen.fillRect(-MARGIN, floor - 18, width + 2 * MARGIN, 18);
  });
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
  // Four legs run from under the tabletop to height 0, the floor, and splay outwards slightly,
  // from 74 to about 77.
  for (const x of [-74, 74])
    for (const z of [-24, 24]) furniture.add("#74482f", rod([x, 80, z], [x * 1.04, 0, z], 4.6));
  // The books are stacked 8 apart, from height 93 to 125, with a small sideways shift so the pile
  // looks uneven.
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
    // A turn of 2.4 radians, about 137 degrees, keeps successive leaves from lining up. Tips climb
    // from 90 to 186 while their reach shrinks from 66 to about 40.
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
  // The patch of sunlight on the floor is left out when it is dark. It widens towards the viewer
  // and starts below the window.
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
  return { foot: scene.low(0.95), depth: 0.96, ground: "land", light: indoors };
}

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
      // A book is at most 19 wide and starts more than 16 before the right edge, so it can stick
      // out by less than 3, within the 9 of the backing board.
      for (let x = left + 3; x < right - 16;) {
        const thick = dice.between(8, 19);
        const tall = high * dice.between(0.55, 0.82);
        // One slot in ten stays empty, but x still advances, which leaves a gap the width of a
        // book.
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
          // Books stand on the shelf's top edge, 8 above the row's foot, and fill at most 82% of
          // the row's height.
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
