/*
 * Paints open water with a sandy beach in front, sometimes with a low coast on the horizon, and
 * returns one spot on the sand and one in the water. A single beach curve sets the edge of the
 * foam, the sand and its grain.
 */
import { MARGIN, Scene } from "../Scene";
import { texture } from "../brushes";
import { clear, mix, rgbOf, soft } from "../colour";
import { type Line, below, paintMountains } from "../land";
import type { Spot } from "../stage";
import { paintWater } from "../water";
import { sky } from "./growth";

export function sea(scene: Scene): Spot {
  const { dice, height, width, noise } = scene;
  const horizon = height * dice.between(0.48, 0.58);
  sky(scene, horizon, 4);
  if (dice.chance(0.6))
    paintMountains(scene, {
      depth: 0.15,
      foot: horizon + 3,
      rise: height * 0.07,
      colour: "#5f7f9a",
      roughness: 0.4,
    });
  paintWater(scene, horizon, "#1f7f9f", { roughness: 0.75 });
  const start = dice.between(0, 9);
  const beach: Line = (x) =>
    scene.low(0.85) + Math.sin(x / 210 + start) * 26 + (x / width - 0.5) * 70;
  const [dark, pale] = [
    rgbOf(scene.tone("#d1a878", 0.8, 0.2)),
    rgbOf(scene.tone("#fbe6bf", 0.8, 0.95)),
  ];
  scene.paint(0.75, (pen) => {
    // The foam is painted first, from 8 to 18 above the beach line; the sand then covers the rest
    // and leaves a thin, wavy strip.
    pen.fillStyle = clear(mix(scene.light.sun, "#ffffff", 0.5), 0.55);
    below(pen, scene, (x) => beach(x) - 13 - 5 * Math.sin(x / 34));
    pen.fillStyle = scene.tone("#e9c895", 0.8, 0.6);
    below(pen, scene, beach);
    pen.save();
    // Limits the grain to pixels that are already painted. The surrounding save and restore keep
    // this mode from affecting later drawing.
    pen.globalCompositeOperation = "source-atop";
    texture(
      pen,
      { x: -MARGIN, y: height * 0.65, width: width + 2 * MARGIN, height: height * 0.35 + MARGIN },
      0.6,
      (x, y, out, at) => {
        // Sand next to the water counts as wet and gets darker, and the effect fades out by 46
        // below the beach line. With noise at 0.5, dry sand gets a share of 0.5 and fully wet sand
        // 0.05.
        const wet = soft(46, 4, y - beach(x));
        const share = Math.min(
          1,
          Math.max(0, noise.layered(x / 120, y / 24, 5) * 1.5 - 0.25 - wet * 0.45),
        );
        for (let channel = 0; channel < 3; channel++)
          out[at + channel] = dark[channel]! + (pale[channel]! - dark[channel]!) * share;
        // Zero alpha above the beach line leaves the foam strip untouched.
        out[at + 3] = y > beach(x) ? 255 : 0;
      },
    );
    pen.restore();
  });
  return {
    foot: scene.low(0.935),
    depth: 0.82,
    ground: "land",
    water: { foot: horizon + (scene.low(0.85) - horizon) * 0.6, depth: 0.6 },
  };
}
