/*
 * Maps the place named in a brief to the function that paints it and hands back the resulting
 * spot.
 */
import type { Brief, PlaceName } from "../Brief";
import type { Scene } from "../Scene";
import type { Spot } from "../stage";
import { backdrop } from "./backdrop";
import { bamboo } from "./bamboo";
import { canal } from "./canal";
import { clouds } from "./clouds";
import { desert } from "./desert";
import { forest } from "./forest";
import { lake } from "./lake";
import { meadow } from "./meadow";
import { room } from "./room";
import { sea } from "./sea";
import { skyline } from "./skyline";
import { space } from "./space";
import { street } from "./street";
import { undersea } from "./undersea";

/**
 * The Record type makes the table complete: a new place name fails type checking until it has a
 * painter here. Painters that ignore the brief, such as the sea, still fit, since TypeScript
 * accepts functions with fewer parameters.
 */
const PLACES: Readonly<Record<PlaceName, (scene: Scene, brief: Brief) => Spot>> = {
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

export const paintPlace = (scene: Scene, brief: Brief): Spot => PLACES[brief.place](scene, brief);
