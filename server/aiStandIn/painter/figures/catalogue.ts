/*
 * Maps each kind of figure to a function that builds it and to the measurements needed for placing
 * it in a picture. A caller gets an entry through figureOf, reads its height, share and ground,
 * and calls make with an Asked when it wants the sculpture. Nothing is modelled until then. The
 * entries hide the differing parameters of the builders, since each passes on just the parts of
 * Asked that its builder takes.
 */
import type { Dice } from "../../../media/Dice";
import type { Sculpture } from "../Sculpture";
import type { Spot } from "../stage";
import { bird, crane, deer, dog, fish, fox, panda, rabbit, whale } from "./animals";
import { house, lighthouse, shop, temple, windmill } from "./buildings";
import { cat } from "./cat";
import { lookFor, type Look, person } from "./person";
import { cake, noodles, robot, snowman, teapot, vase } from "./things";
import { balloon, bus, riverBoat, sailBoat, train } from "./vehicles";

/**
 * One request shape for all kinds. Entries ignore what they have no use for: face and look reach
 * only the person, while panda, deer, crane, whale and fox read nothing at all.
 */
export interface Asked {
  readonly dice: Dice;
  readonly words: string;
  readonly isDim: boolean;
  readonly face?: "blinking" | "talking";
  readonly look?: Look | undefined;
}

/**
 * The measurements are written by hand and not taken from the sculpture, so they must be adjusted
 * when a builder changes size. The cat's ear tips, for instance, end near 195 (192 plus a radius
 * of 3) against a stated height of 200.
 */
export interface Figure {
  readonly make: (asked: Asked) => Sculpture;
  /** About the height of the sculpture, in its own units. */
  readonly height: number;
  /** How much of a 3:4 picture's height the figure fills at the usual distance, from 0 to 1. */
  readonly share: number;
  readonly ground: Spot["ground"];
  readonly isBuilding?: boolean;
  /** May be left out beside larger figures. */
  readonly isSmall?: boolean;
  /** The angle from which the figure is seen, in radians above the horizontal. */
  readonly pitch?: number;
  /** How far the figure may turn to the side, in radians. */
  readonly turn?: number;
}

/**
 * Using satisfies checks every entry against Figure yet keeps the exact keys, from which
 * FigureKind is derived. Annotating the constant as a Record would widen the kinds to any string.
 */
const FIGURES = {
  person: {
    // A given look wins, and lookFor then never runs, so no dice are drawn and the same person can
    // be shown again. The words are still passed on, because they also decide mood, arms and
    // umbrella.
    make: ({ dice, words, look, face }) => person(look ?? lookFor(words, dice), words, face),
    height: 255,
    share: 0.36,
    ground: "land",
    turn: 0.45,
  },
  cat: {
    make: ({ dice, words }) => cat(dice, words),
    height: 200,
    share: 0.34,
    ground: "land",
    turn: 0.6,
  },
  dog: {
    make: ({ dice, words }) => dog(dice, words),
    height: 190,
    share: 0.33,
    ground: "land",
    turn: 0.6,
  },
  rabbit: { make: ({ dice }) => rabbit(dice), height: 212, share: 0.3, ground: "land", turn: 0.6 },
  panda: { make: () => panda(), height: 190, share: 0.34, ground: "land", turn: 0.4 },
  deer: { make: () => deer(), height: 245, share: 0.36, ground: "land", turn: 0.5 },
  crane: { make: () => crane(), height: 236, share: 0.34, ground: "land", turn: 0.4 },
  bird: {
    make: ({ dice, words }) => bird(dice, words),
    height: 116,
    share: 0.2,
    ground: "land",
    turn: 0.8,
  },
  whale: { make: () => whale(), height: 110, share: 0.2, ground: "air", turn: 0.4 },
  balloon: { make: ({ dice }) => balloon(dice), height: 255, share: 0.34, ground: "air" },
  train: {
    make: ({ dice, isDim }) => train(dice, isDim),
    height: 95,
    share: 0.13,
    ground: "land",
    turn: 0.35,
  },
  bus: { make: ({ dice }) => bus(dice), height: 110, share: 0.2, ground: "land", turn: 0.7 },
  riverBoat: {
    make: ({ isDim }) => riverBoat(isDim),
    height: 90,
    share: 0.13,
    ground: "water",
    turn: 0.5,
  },
  sailBoat: {
    make: ({ dice, words }) => sailBoat(dice, words),
    height: 240,
    share: 0.34,
    ground: "water",
    turn: 0.6,
  },
  lighthouse: {
    make: ({ isDim }) => lighthouse(isDim),
    height: 300,
    share: 0.42,
    ground: "land",
    isBuilding: true,
  },
  house: {
    make: ({ dice, isDim, words }) => house(dice, isDim, words),
    height: 178,
    share: 0.3,
    ground: "land",
    isBuilding: true,
    turn: 0.6,
  },
  temple: {
    make: ({ dice, isDim }) => temple(dice, 1, isDim),
    height: 170,
    share: 0.28,
    ground: "land",
    isBuilding: true,
    turn: 0.5,
  },
  pagoda: {
    // Shares its builder with the temple entry, which passes 1 where this passes 4. A change to
    // temple therefore affects the measurements of both.
    make: ({ dice, isDim }) => temple(dice, 4, isDim),
    height: 416,
    share: 0.5,
    ground: "land",
    isBuilding: true,
    turn: 0.5,
  },
  shop: {
    make: ({ dice }) => shop(dice),
    height: 170,
    share: 0.3,
    ground: "land",
    isBuilding: true,
    turn: 0.5,
  },
  vase: {
    make: ({ dice, words }) => vase(dice, words),
    height: 220,
    share: 0.5,
    ground: "land",
    isSmall: true,
    turn: 0.4,
  },
  teapot: {
    make: ({ dice }) => teapot(dice),
    height: 110,
    share: 0.26,
    ground: "land",
    isSmall: true,
    pitch: 0.3,
    turn: 0.5,
  },
  fox: { make: () => fox(), height: 186, share: 0.33, ground: "land", turn: 0.6 },
  fish: { make: ({ dice }) => fish(dice), height: 80, share: 0.14, ground: "air", turn: 0.5 },
  cake: {
    make: ({ dice }) => cake(dice),
    height: 138,
    share: 0.32,
    ground: "land",
    isSmall: true,
    pitch: 0.28,
  },
  noodles: {
    // The steepest view in the table, about 31 degrees. The soup and toppings lie close to the
    // level of the bowl's rim, so a flat view would mostly show the outside of the bowl.
    make: ({ dice }) => noodles(dice),
    height: 92,
    share: 0.24,
    ground: "land",
    isSmall: true,
    pitch: 0.55,
  },
  snowman: {
    make: ({ dice }) => snowman(dice),
    height: 226,
    share: 0.36,
    ground: "land",
    turn: 0.4,
  },
  robot: { make: ({ dice }) => robot(dice), height: 240, share: 0.36, ground: "land", turn: 0.5 },
  windmill: {
    make: ({ dice }) => windmill(dice),
    height: 310,
    share: 0.44,
    ground: "land",
    isBuilding: true,
    turn: 0.4,
  },
} satisfies Record<string, Figure>;

export type FigureKind = keyof typeof FIGURES;

/**
 * The declared return type matters: it lets callers read optional fields such as turn on any kind,
 * though balloon and lighthouse leave them out. The entry itself is returned, not a copy.
 */
export const figureOf = (kind: FigureKind): Figure => FIGURES[kind];
