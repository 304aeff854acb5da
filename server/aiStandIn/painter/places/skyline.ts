/*
 * Paints a city seen from a railed terrace: three rows of towers with mist between them, then the
 * terrace floor, ledge and railing in front. The returned spot is on the terrace.
 */
import { MARGIN, Scene } from "../Scene";
import { fade } from "../brushes";
import { paintMist } from "../land";
import type { Spot } from "../stage";
import { sky } from "./growth";
import { drawTower } from "./drawTower";

export function skyline(scene: Scene): Spot {
  const { dice, width, height } = scene;
  const horizon = height * 0.74;
  sky(scene, horizon, 3);
  for (const [index, depth] of [0.12, 0.24, 0.38].entries()) {
    scene.paint(depth, (pen) => {
      for (let x = -MARGIN; x < width + MARGIN;) {
        const own = [38, 62, 104][index]! * dice.between(0.7, 1.3);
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
        // Neighbours may overlap by 4 or stand 6 apart. The narrowest tower is over 26 wide, so x
        // moves forward on each pass and the loop ends.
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
    // The ledge reaches 4 below the terrace's edge, covering the join.
    pen.fillRect(-MARGIN, edge - 12, width + 2 * MARGIN, 16);
    pen.fillStyle = scene.tone("#4a4552", 0.8, 0.2);
    // Posts end 2 below the top of the ledge, so no gap shows between them; the rail drawn next
    // covers their upper ends.
    for (let x = -MARGIN; x < width + MARGIN; x += 96) pen.fillRect(x, edge - 92, 5, 82);
    pen.fillRect(-MARGIN, edge - 94, width + 2 * MARGIN, 6);
    pen.fillRect(-MARGIN, edge - 54, width + 2 * MARGIN, 3);
  });
  return { foot: scene.low(0.945), depth: 0.84, ground: "land" };
}
