/*
 * Paints four rows of dunes before low hills, far to near. One wave function per row gives both
 * the outline and the shaded slopes, so light and shape agree. Each row is first filled as a flat
 * shape and then shaded pixel by pixel within it.
 */
import { MARGIN, Scene } from "../Scene";
import { texture } from "../brushes";
import { rgbOf } from "../colour";
import { type Line, below, paintMountains } from "../land";
import type { Spot } from "../stage";
import { sky } from "./growth";

export function desert(scene: Scene): Spot {
  const { dice, height, width, light, noise } = scene;
  const horizon = height * dice.between(0.46, 0.56);
  sky(scene, horizon, 0);
  paintMountains(scene, {
    depth: 0.12,
    foot: horizon + 20,
    rise: height * 0.1,
    colour: "#b08a78",
    roughness: 0.7,
  });
  const side = light.from.x < 0.5 ? 1 : -1;
  for (const [index, depth] of [0.28, 0.44, 0.6, 0.8].entries()) {
    const level = horizon + [0.02, 0.09, 0.19, 0.34][index]! * height;
    const breadth = width * [0.34, 0.5, 0.75, 1.2][index]!;
    const start = dice.between(0, 99);
    // Splits x into a dune number and a share along it. The slope climbs over 68% of the dune and
    // falls over the other 32%; both parts meet at full height and end at 0, so the outline has no
    // jumps. For light from the right the dune is mirrored, which keeps the steep side away from
    // the light.
    const wave = (x: number) => {
      const at = x / breadth + start;
      const [whole, share] = [Math.floor(at), at - Math.floor(at)];
      const peak = 0.35 + 0.65 * noise.at(whole * 7.3, 5);
      const rise = side > 0 ? share : 1 - share;
      return {
        high: peak * (rise < 0.68 ? (rise / 0.68) ** 1.7 : 1 - ((rise - 0.68) / 0.32) ** 0.8),
        isLee: rise > 0.68,
      };
    };
    const crest: Line = (x) => level - wave(x).high * height * (0.05 + index * 0.022);
    // Worked out once per row, as the shading below runs for each pixel.
    const [shade, mid, sun] = [0.02, 0.55, 1].map((lit) =>
      rgbOf(scene.tone("#eab676", depth, lit)),
    );
    scene.paint(depth, (pen) => {
      pen.fillStyle = scene.tone("#eab676", depth, 0.6);
      below(pen, scene, crest, 2);
      pen.save();
      // The shading writes opaque pixels over a whole rectangle; this mode lets them land only on
      // the dunes and spares the transparent part above.
      pen.globalCompositeOperation = "source-atop";
      texture(
        pen,
        {
          x: -MARGIN,
          y: level - height * 0.14,
          width: width + 2 * MARGIN,
          height: height + MARGIN - level + height * 0.14,
        },
        0.6,
        (x, y, out, at) => {
          const down = y - crest(x);
          // Looks up the slope further sideways the deeper the pixel lies, so the edge of the
          // shadow runs down at a slant with a slight wave.
          const edge = wave(x - side * down * 0.9 - Math.sin(down / 60) * 14).isLee;
          const ripple =
            Math.sin(down * (0.5 - depth * 0.28) + x * 0.02 + noise.at(x / 50, y / 30) * 7) * 0.09;
          const lit = Math.max(
            0,
            Math.min(
              1,
              (edge ? 0.16 : 0.82) +
                ripple +
                (noise.layered(x / 200, y / 90, 3) - 0.5) * 0.4 -
                down / (height * 1.2),
            ),
          );
          // Blends in two halves: 0.25 is midway from shade to mid, 0.75 midway from mid to sun.
          const [from, to, share] = lit < 0.5 ? [shade!, mid!, lit * 2] : [mid!, sun!, lit * 2 - 1];
          for (let channel = 0; channel < 3; channel++)
            out[at + channel] = from[channel]! + (to[channel]! - from[channel]!) * share;
          out[at + 3] = 255;
        },
      );
      pen.restore();
    });
  }
  return { foot: scene.low(0.88), depth: 0.84, ground: "land" };
}
