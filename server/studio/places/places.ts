/*
 * Looks up a painter by the place name in a brief and runs it on the scene; a new key in the table
 * also becomes a valid name in the type.
 */
import type { Brief } from "../Brief";
import type { Scene } from "../Scene";
import type { Spot } from "../stage";
import { backdrop, room, space, undersea } from "./elsewhere";
import { bamboo, clouds, desert, forest, lake, meadow, sea } from "./nature";
import { canal, skyline, street } from "./town";

const PLACES = {
  lake,
  sea,
  meadow,
  forest,
  bamboo,
  desert,
  clouds,
  street,
  skyline,
  canal,
  space,
  undersea,
  room,
  backdrop,
};

export type PlaceName = keyof typeof PLACES;

/** Paints where it happens, and tells where there is room for somebody. */
export const paintPlace = (scene: Scene, brief: Brief): Spot => PLACES[brief.place](scene, brief);
