/*
 * Paints a woodland scene and returns the spot where a subject can stand. A hazy backdrop with a
 * glow at the light's position comes first, followed by four bands of trunks, foliage and
 * undulating ground, and finally a set of slanting light beams. Later bands have fewer, thicker
 * trunks that stand lower in the picture, which makes them read as nearer. The light's horizontal
 * position decides both which flank of a trunk is bright and which way the beams lean.
 */
import type { Brief } from "../Brief";
import { MARGIN, Scene } from "../Scene";
import { dab, fade, glow } from "../brushes";
import { clear, mix } from "../colour";
import { leavesOf, paintMeadow, paintMist } from "../land";
import type { Spot } from "../stage";
import { GRASS } from "./growth";

export function forest(scene: Scene, { season }: Brief): Spot {
  const { dice, height, width, light } = scene;
  const horizon = height * 0.66;
  // The sign points away from the light: a source at x 0.3 gives 1, so the beams drift right on
  // their way down.
  const side = light.from.x < 0.5 ? 1 : -1;
  const green = season === "autumn" ? "#c9823c" : season === "winter" ? "#b9cbd6" : "#6aa06a";
  const air = mix(light.haze, scene.tone(green, 0.9, 0.7), 0.45);
  scene.paint(0, (pen) => {
    pen.fillStyle = fade(pen, 0, height, [
      [0, mix(air, light.shade, 0.55)],
      [0.55, mix(air, light.sun, 0.6)],
      [1, air],
    ]);
    pen.fillRect(-MARGIN, -MARGIN, width + 2 * MARGIN, height + 2 * MARGIN);
    glow(pen, light.from.x * width, height * 0.3, height * 0.6, light.sun, 0.8);
  });
  const leaves = leavesOf(scene, season);
  for (const [index, depth] of [0.2, 0.36, 0.54, 0.74].entries()) {
    const thickness = [13, 24, 42, 72][index]!;
    // The offsets are scaled for a picture 1330 high; at 665 the nearest band stands 95 below the
    // horizon instead of 190.
    const foot = horizon + [6, 40, 95, 190][index]! * (height / 1330);
    const isNear = index === 3;
    scene.paint(depth, (pen) => {
      const count = [15, 9, 5, 2][index]!;
      for (let tree = 0; tree < count; tree++) {
        // The nearest band has two trunks, one at the left edge and one at the right, which leaves
        // the middle open. Other bands split the width into equal slots and place one trunk
        // somewhere inside its slot, so trunks are irregular but spread out.
        const x = isNear
          ? tree
            ? width * dice.between(0.94, 1.04)
            : width * dice.between(-0.04, 0.06)
          : ((tree + dice.between(0.1, 0.9)) / count) * width;
        const lean = dice.between(-40, 40);
        const wide = thickness * dice.between(0.7, 1.25);
        const bark = pen.createLinearGradient(x - wide, 0, x + wide, 0);
        const tones = [
          scene.tone("#3a2d30", depth, 0),
          scene.tone("#5d4a44", depth, 0.4),
          scene.tone("#b39276", depth, 1),
        ];
        // The tones run from dark to bright, so they are reversed when the light is on the left.
        // Dividing the index by 2 gives the gradient stops 0, 0.5 and 1.
        for (const [at, tone] of (side > 0 ? tones.toReversed() : tones).entries())
          bark.addColorStop(at / 2, tone);
        pen.fillStyle = bark;
        pen.beginPath();
        pen.moveTo(x - wide * 1.6, foot + 12);
        pen.quadraticCurveTo(x - wide * 0.7, foot - 60, x - wide * 0.6 + lean, -MARGIN);
        pen.lineTo(x + wide * 0.6 + lean, -MARGIN);
        pen.quadraticCurveTo(x + wide * 0.7, foot - 60, x + wide * 1.6, foot + 12);
        pen.fill();
        for (let mark = 0; mark < wide * 1.2; mark++) {
          const y = dice.between(0, foot);
          pen.fillStyle = clear(scene.tone("#2b2126", depth, 0), 0.3);
          // The mark follows the trunk's slant: with a lean of 40, a mark halfway up is shifted by
          // 20 and one at the foot by nothing.
          dab(
            pen,
            x + lean * (1 - y / foot) + dice.between(-0.5, 0.5) * wide,
            y,
            wide * 0.05,
            dice.between(6, 30),
            0,
          );
        }
      }
      canopy(pen, scene, depth, leaves, isNear ? 0.1 : 0.2 - index * 0.03);
    });
    const start = dice.between(0, 9);
    if (index < 3) paintMist(scene, depth + 0.02, foot - 20, 130, 0.7);
    paintMeadow(
      scene,
      depth + 0.03,
      (x) => foot + 14 * Math.sin(x / 120 + start),
      GRASS[season],
      isNear ? ["#ffffff", "#f9b7a0"] : undefined,
    );
  }
  scene.paint(
    0.6,
    (pen) => {
      for (let beam = 0; beam < 6; beam++) {
        const x = light.from.x * width + dice.between(-0.35, 0.35) * width;
        const wide = dice.between(14, 60);
        pen.fillStyle = fade(pen, 0, height * 0.9, [
          [0, clear(light.sun, 0.2)],
          [0.7, clear(light.sun, 0.07)],
          [1, clear(light.sun, 0)],
        ]);
        pen.beginPath();
        pen.moveTo(x, -MARGIN);
        pen.lineTo(x + wide, -MARGIN);
        // The beam is four times as wide at the bottom as at the top. Its gradient is fully
        // transparent at 0.9 of the height, so the cut-off at 0.92 doesn't show.
        pen.lineTo(x + wide * 3 + side * height * 0.34, height * 0.92);
        pen.lineTo(x - wide + side * height * 0.34, height * 0.92);
        pen.fill();
      }
    },
    { shines: true },
  );
  return { foot: scene.low(0.91), depth: 0.85, ground: "land", grass: GRASS[season] };
}

function canopy(
  pen: Parameters<typeof dab>[0],
  scene: Scene,
  depth: number,
  leaves: readonly string[],
  reach: number,
): void {
  const { dice, width, height } = scene;
  const size = 5 + depth * 15;
  // Far bands get more but smaller leaves: about 2340 of size 8 at depth 0.2, against about 936 of
  // size 16 at depth 0.74.
  for (let index = 0; index < 2600 * (1.1 - depth); index++) {
    const x = dice.between(-MARGIN, width + MARGIN);
    // The foliage hangs lowest at the sides: before noise, the factor is 0.55 in the centre and 1
    // at either edge.
    const edge =
      height *
      reach *
      (0.55 + 0.9 * Math.abs(x / width - 0.5) + 0.5 * scene.noise.at(x / 90, depth * 40));
    const y = dice.roll() ** 0.8 * edge - MARGIN * 0.5;
    pen.fillStyle = scene.tone(dice.pick(leaves), depth, dice.between(0, 0.9) * (y / edge));
    dab(pen, x, y, size * dice.between(0.6, 1.3), size * 0.5, dice.between(0, 3));
  }
}
