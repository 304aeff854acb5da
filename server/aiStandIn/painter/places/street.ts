/*
 * Paints a street running towards the horizon between four rows of buildings, with shops, trees
 * and a road surface. The gap between left and right widens with each nearer row, which creates
 * the perspective. Hour, weather and the brief's words together decide whether shop windows glow,
 * whether neon signs appear and whether the road is wet or dry. The returned spot is on the road.
 */
import type { Brief } from "../Brief";
import { MARGIN, type Pen, Scene } from "../Scene";
import { fade, glow } from "../brushes";
import { clear, mix } from "../colour";
import { drawTree, leavesOf, paintMist } from "../land";
import type { Spot } from "../stage";
import { paintWater } from "../water";
import { sky } from "./growth";
import { type Tower, drawTower } from "./drawTower";

const NEON = ["#ff4f8b", "#35d0ff", "#ffd24a", "#a86bff", "#3cf0b4", "#ff7a45"];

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
  // Characters fill 56% of the board, with 22% free on either side.
  const letter = width * 0.56;
  pen.lineWidth = width * 0.065;
  pen.strokeStyle = mix(colour, "#ffffff", 0.6);
  // A character must fit completely above the lower margin. On a board 50 wide and 150 high,
  // characters are 28 tall and 36.4 apart, so three fit.
  for (let top = y + width * 0.24; top + letter < y + height - width * 0.1; top += letter * 1.3) {
    const left = x + width * 0.22;
    const stroke = (fromX: number, fromY: number, toX: number, toY: number) => {
      pen.beginPath();
      pen.moveTo(left + fromX * letter, top + fromY * letter);
      pen.lineTo(left + toX * letter, top + toY * letter);
      pen.stroke();
    };
    // Random strokes make shapes that resemble writing. The vertical one is unconditional, so no
    // character is left blank.
    for (const level of [0.08, 0.42, 0.78])
      if (dice.chance(0.75)) stroke(dice.between(0, 0.2), level, dice.between(0.8, 1), level);
    stroke(0.5, 0, 0.5, 0.95);
    if (dice.chance(0.6)) stroke(0.46, 0.42, 0.05, 1);
    if (dice.chance(0.6)) stroke(0.54, 0.42, 0.95, 1);
  }
}

export function street(scene: Scene, { words, season }: Brief): Spot {
  const { dice, width, height, light } = scene;
  const horizon = height * 0.66;
  const isDark = light.hour === "night" || light.hour === "dusk" || light.weather === "rain";
  const hasNeon =
    isDark && /霓虹|赛博|夜|街|巷|灯|科幻|未来/.test(words + (light.hour === "night" ? "夜" : ""));
  sky(scene, horizon, isDark ? 1 : 3);
  for (const [index, depth] of [0.14, 0.26, 0.4, 0.56].entries()) {
    const isFar = index < 2;
    const wide = [46, 74, 130, 210][index]!;
    scene.paint(depth, (pen) => {
      const towers: Tower[] = [];
      const gap = [0, 0.12, 0.24, 0.36][index]!;
      for (const side of [-1, 1])
        for (let out = gap * width * dice.between(0.85, 1.1); out < width * 0.62;) {
          const own = wide * dice.between(0.7, 1.25);
          const high =
            height * (isFar ? dice.between(0.12, 0.36) : dice.between(0.34, 0.6)) + index * 26;
          towers.push({
            x: width / 2 + (side > 0 ? out : -out - own),
            top: horizon - high,
            width: own,
            foot: horizon + 8 + index * 7,
          });
          out += own + dice.between(0, 8);
        }
      // All towers of a row come before its shopfronts and signs, so a neighbouring building can't
      // cover them.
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
    if (isFar) paintMist(scene, depth + 0.02, horizon - 10, 150, 0.75);
  }
  if (hasNeon)
    scene.paint(
      0.56,
      (pen) => {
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
  // Dark scenes get the reflecting road even in clear weather; the dry surface needs daylight and
  // a clear sky.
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
      for (let line = 0; line < 9; line++) {
        pen.strokeStyle = clear(scene.tone("#77757c", 0.7, 0.2), 0.35);
        pen.lineWidth = 2;
        pen.beginPath();
        // The nine paving lines are 40 apart near the horizon and 420 apart at the bottom, fanning
        // out around a vertical middle line.
        pen.moveTo(width / 2 + (line - 4) * 40, horizon + 22);
        pen.lineTo(width / 2 + (line - 4) * 420, height + MARGIN);
        pen.stroke();
      }
      for (let index = 0; index < 7; index++) {
        // Squaring the index spreads the road markings towards the viewer: 34, 43, 70 and 115
        // below the horizon, and so on. The left edge moves by half the added width, so the
        // markings stay centred as they grow.
        const y = horizon + 34 + index ** 2 * 9;
        pen.fillStyle = clear("#ffffff", 0.5);
        pen.fillRect(width / 2 - 8 - index * 3, y, 16 + index * 6, 5 + index * 3);
      }
    });
  return { foot: scene.low(0.92), depth: 0.82, ground: "land" };
}
