/*
 * Chooses a scene by the words in a text and has it draw the picture. The order of the table
 * settles texts that match several scenes: 海报 goes to `drawGeometry`, though its 海 would also fit
 * `drawSea` further down.
 */
import type { Dice } from "./Dice";
import { drawCat } from "./scenes/cat";
import { drawClouds } from "./scenes/clouds";
import { drawForest } from "./scenes/forest";
import { drawGeometry } from "./scenes/geometry";
import { drawInkWash } from "./scenes/inkWash";
import { drawCity, drawHills, drawLanterns, drawSea } from "./scenes/landscapes";
import { drawPlanet } from "./scenes/planet";
import { drawStillLife } from "./scenes/stillLife";
import { drawWindow } from "./scenes/window";
import type { Size } from "./svg";

/** A text gets the first of these scenes that matches it. */
const SCENES = [
  { words: /水墨|古风|江南|渡口/, draw: drawInkWash },
  { words: /猫/, draw: drawCat },
  { words: /森林|蘑菇|树/, draw: drawForest },
  { words: /花瓶|静物|水果/, draw: drawStillLife },
  { words: /几何|海报|蓝色/, draw: drawGeometry },
  { words: /星球|月球|宇宙/, draw: drawPlanet },
  { words: /灯笼|天灯|元宵/, draw: drawLanterns },
  { words: /城市|霓虹|街/, draw: drawCity },
  { words: /窗/, draw: drawWindow },
  { words: /海|港/, draw: drawSea },
  { words: /云|天空/, draw: drawClouds },
  { words: /山/, draw: drawHills },
];

export function drawScenery(text: string, dice: Dice, size: Size): string {
  // Only a text without a match costs a roll here, so the scene then starts from the second number
  // of the dice.
  const { draw } = SCENES.find(({ words }) => words.test(text)) ?? dice.pick(SCENES);
  return draw({ ...size, dice });
}
