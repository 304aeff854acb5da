/*
 * Draws one building with the given pen: a shaded wall, a roof edge, sometimes a roof box with a
 * mast, and a grid of windows. Dusk, night and rain bring darker walls and some lit windows. Depth
 * sets the tones and also the size of panes and mast.
 */
import { type Pen, Scene } from "../Scene";
import { clear, mix } from "../colour";

const BRIGHT = ["#d9b49a", "#e6d3b8", "#a9bccb", "#c98f78", "#8fb0a8"];

const WALLS = ["#5a6a86", "#7a6a84", "#8a7468", "#54748a", "#6b6f80"];

/**
 * `x` is the left edge; `top` must be smaller than `foot`, as y grows downwards.
 */
export interface Tower {
  readonly x: number;
  readonly top: number;
  readonly width: number;
  readonly foot: number;
}

export function drawTower(
  pen: Pen,
  scene: Scene,
  { x, top, width, foot }: Tower,
  depth: number,
): void {
  const { dice, light } = scene;
  const isDark = light.hour === "night" || light.hour === "dusk" || light.weather === "rain";
  const wall = dice.pick(isDark ? WALLS : BRIGHT);
  const side = light.from.x < 0.5 ? 1 : -1;
  const skin = pen.createLinearGradient(x, 0, x + width, 0);
  // The stops swap ends with the light, so the bright end of the wall faces it.
  skin.addColorStop(side > 0 ? 0 : 1, scene.tone(wall, depth, 0.75));
  skin.addColorStop(side > 0 ? 1 : 0, scene.tone(wall, depth, 0.12));
  pen.fillStyle = skin;
  pen.fillRect(x, top, width, foot - top);
  pen.fillStyle = scene.tone(mix(wall, "#ffffff", 0.3), depth, 0.9);
  pen.fillRect(x - 2, top - 4, width + 4, 5);
  if (dice.chance(0.5)) {
    pen.fillRect(x + width * 0.3, top - 18, width * 0.26, 16);
    pen.fillRect(x + width * 0.7, top - 46 * depth - 24, 1.8, 46 * depth + 24);
  }
  const pane = 5 + depth * 13;
  // With panes 11.5 high, a wall 100 wide gets 5 columns of 20, each 60% glass. Even the narrowest
  // gets two.
  const columns = Math.max(2, Math.floor(width / (pane * 1.7)));
  const gap = width / columns;
  // Rolled once per building, so some look busier than others; by day no window is lit.
  const busy = isDark ? dice.between(0.3, 0.65) : 0;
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
      pen.fillRect(x + gap * column + gap * 0.2, row, gap * 0.6, pane);
    }
}
