/*
 * Paints three branches that reach in from one edge, in a single soft layer near the camera. Words
 * that contain 梅 bring blossoming branches to any place; otherwise the place must be a green one
 * and the dice must agree. Each branch is drawn by a function that walks along it in short steps,
 * calls itself for side twigs and scatters leaves or petals as it goes.
 */
import type { Brief, PlaceName } from "./Brief";
import { dab } from "./brushes";
import { leavesOf } from "./land";
import { MARGIN, type Pen, type Scene } from "./Scene";

const GREEN: readonly PlaceName[] = ["lake", "meadow", "canal", "sea"];
/**
 * Used for the layer and for the tones painted in it, so both must agree on the distance.
 */
const DEPTH = 0.98;

/** Lets branches hang into some pictures, close to the camera. */
export function overhang(scene: Scene, { place, season, words }: Brief): void {
  const { dice, width, height, light } = scene;
  const isPlum = /梅/.test(words);
  // The dice are rolled only for a green place without plum, so the other cases leave their
  // sequence untouched.
  if (!isPlum && (!GREEN.includes(place) || !dice.chance(0.5))) return;
  // The branches hang on the side away from the light.
  const side = light.from.x < 0.5 ? 1 : -1;
  // Blossom sits on leafless wood, so plum shares the sparse winter shape in any season.
  const isBare = season === "winter" || isPlum;
  const colours = isPlum ? ["#a8202c", "#d8344a", "#f2788a"] : leavesOf(scene, season);
  // Branches start beyond the edge, which keeps their cut ends out of the picture.
  const edge = side > 0 ? width + MARGIN : -MARGIN;
  const reach = Math.min(width, height) * dice.between(0.5, 0.66);
  scene.paintSoft(
    DEPTH,
    isPlum ? 1 : 2.4,
    (pen) => {
      // Lower branches are steeper, shorter and thinner: lengths are 1, 0.76 and 0.52 of the
      // reach, widths 13, 10 and 7.
      for (let branch = 0; branch < 3; branch++)
        grow(pen, scene, {
          x: edge,
          y: height * (-0.01 + branch * 0.055),
          angle: side > 0 ? Math.PI - 0.12 - branch * 0.24 : 0.12 + branch * 0.24,
          length: reach * (1 - branch * 0.24),
          width: 13 - branch * 3,
          colours,
          isBare,
        });
    },
    { sway: -height * 0.4 },
  );
}

interface Branch {
  readonly x: number;
  readonly y: number;
  readonly angle: number;
  readonly length: number;
  readonly width: number;
  readonly colours: readonly string[];
  readonly isBare: boolean;
}

function grow(
  pen: Pen,
  scene: Scene,
  { x, y, angle, length, width, colours, isBare }: Branch,
): void {
  const { dice } = scene;
  const steps = 9;
  let [atX, atY, turn] = [x, y, angle];
  pen.lineCap = "round";
  for (let step = 0; step < steps; step++) {
    const share = step / steps;
    const [fromX, fromY] = [atX, atY];
    turn += dice.between(-0.2, 0.2);
    atX += (Math.cos(turn) * length) / steps;
    // The added drop grows towards the tip, up to about 4.4 in the last step, so the branch sags.
    atY += (Math.sin(turn) * length) / steps + share * 5;
    pen.strokeStyle = scene.tone("#4a3530", DEPTH, 0.25);
    pen.lineWidth = width * (1 - share * 0.8);
    pen.beginPath();
    pen.moveTo(fromX, fromY);
    pen.lineTo(atX, atY);
    pen.stroke();
    // The width limit ends the recursion. A branch of 13 has twigs of 5.85, which may fork once
    // more into 2.6; one of 10 has twigs of 4.5, which don't fork. Stroke colour and width are set
    // anew in each step, so a twig's settings don't leak into its parent.
    if (width > 5 && step > 1 && dice.chance(0.55))
      grow(pen, scene, {
        x: atX,
        y: atY,
        angle: turn + dice.pick([-0.7, 0.7]),
        length: length * 0.4,
        width: width * 0.45,
        colours,
        isBare,
      });
    for (let leaf = 0; leaf < (isBare ? 3 : 11); leaf++) {
      const size = isBare ? dice.between(6, 12) : dice.between(9, 19);
      pen.fillStyle = scene.tone(dice.pick(colours), DEPTH, dice.between(0.15, 1));
      const lean = dice.between(0, Math.PI * 2);
      const out = isBare ? 8 : dice.between(0, 34);
      dab(
        pen,
        atX + Math.cos(lean) * out,
        atY + Math.sin(lean) * out * 0.8,
        size,
        size * (isBare ? 0.8 : 0.46),
        lean,
      );
    }
  }
}
