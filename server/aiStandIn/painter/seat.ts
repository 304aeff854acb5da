/*
 * Puts the figures of a brief into a painted scene and returns the looks of the people, in the
 * order in which they were seated. Buildings come first and the last figure is the largest and
 * lowest, so the row reads from back to front. Each figure's place in the row becomes a position,
 * size and angle, which a film reuses to redraw the head for blinks and speech. Small things are
 * set apart while anything larger is present, and one of them may be added at the end.
 */
import { Dice } from "../../media/Dice";
import type { Brief } from "./Brief";
import { type Figure, figureOf, type FigureKind } from "./figures/catalogue";
import { lookFor, type Look, person } from "./figures/person";
import type { Scene } from "./Scene";
import { addMoment, place, type Placing, type Spot } from "./stage";

/**
 * The strip around the head that a film draws again when a person blinks or speaks, in units above the feet.
 */
const HEAD = { bottom: 148, top: 268 };
const FACING_AWAY = /背影|远眺|眺望|望着|看海|走向|离开/;
const SPEAKING = /说|讲|唱|喊|问|答|口型|对话|台词|念/;
/** Above this `closeness`, a picture is a close-up, which may cut off the figures' feet. */
const CLOSE = 1.3;

interface Company {
  readonly cast: readonly Look[];
  /** Decides the looks of people outside the cast, as far as the words don't describe them. */
  readonly name: string;
  readonly setting?: string | undefined;
  readonly action: string;
}

/** Returns the looks of the people that it puts into the scene. */
export function seat(
  scene: Scene,
  brief: Brief,
  spot: Spot,
  { cast, name, action, setting }: Company,
): Look[] {
  const { dice, light } = scene;
  const isDim = light.hour === "night" || light.hour === "dusk" || light.weather === "rain";
  // Mirrors the whole row at random.
  const side = dice.chance(0.5) ? 1 : -1;
  const all = inOrder(brief.figures, cast.length);
  const large = all.filter((kind) => !figureOf(kind).isSmall);
  const kinds = large.length > 0 ? large : all;
  const looks: Look[] = [];
  for (const [index, kind] of kinds.entries()) {
    const isPerson = kind === "person";
    // People take the cast in order. Beyond it, the seed joins `name` and the position, so the
    // look doesn't depend on earlier rolls of the scene's dice.
    const look = isPerson
      ? (cast[looks.length] ?? lookFor(brief.words, new Dice(`${name}/${looks.length}`)))
      : undefined;
    if (look) looks.push(look);
    const isAway =
      isPerson && (FACING_AWAY.test(brief.words) || (brief.closeness < 1 && dice.chance(0.6)));
    // Three figures get the steps -1, 0 and 1, two get -0.5 and 0.5.
    const rank = {
      place: side * (index - (kinds.length - 1) / 2),
      count: kinds.length,
      isLast: index === kinds.length - 1,
    };
    const placing = placingFor(scene, brief, figureOf(kind), spot, rank, isAway);
    // A building in a named setting gets dice seeded by that setting and its kind, so it comes out
    // the same whatever else the scene has rolled.
    const ofPlace = setting && figureOf(kind).isBuilding;
    const asked = { dice: ofPlace ? new Dice(`${setting}/${kind}`) : dice, isDim, look };
    place(scene, figureOf(kind).make({ ...asked, words: brief.words }), placing);
    // Faces move only in a film, only when visible, and only without a style.
    if (scene.isFilm && look && !isAway && !brief.style)
      animateFace(scene, look, brief.words, action, placing);
  }
  // Finds the first small thing left out of the row, except a vase. It is skipped in close-ups,
  // where the feet may lie outside the picture.
  const meal = all.find((kind) => !kinds.includes(kind) && kind !== "vase");
  if (meal && brief.closeness < CLOSE)
    place(
      scene,
      figureOf(meal).make({ dice, isDim, words: brief.words }),
      atFeet(scene, figureOf(meal), spot),
    );
  return looks;
}

function atFeet(
  { width, height }: Scene,
  { share, pitch = 0, ...figure }: Figure,
  spot: Spot,
): Placing {
  return {
    ...spot,
    x: width / 2,
    foot: Math.min(spot.foot + height * 0.05, height * 0.95),
    size: (Math.min(height, width * 1.35) * share * 0.33) / figure.height,
    view: { yaw: 0, pitch },
  };
}

const behind = (kind: FigureKind) => Number(figureOf(kind).isBuilding ?? false);

/** Adds the missing people of the cast, up to three people in all, and puts buildings first. */
function inOrder(figures: readonly FigureKind[], castSize: number): FigureKind[] {
  // A cast of two with one person in the brief adds one more; a cast of five counts as three.
  const missing = Math.min(3, castSize) - figures.filter((kind) => kind === "person").length;
  const others = Array.from({ length: Math.max(0, missing) }, (): FigureKind => "person");
  // `toSorted` is stable, so figures keep their order within each group.
  return [...figures, ...others].toSorted((a, b) => behind(b) - behind(a));
}

interface Rank {
  /** The figure's place in the row, in steps from the middle. */
  readonly place: number;
  readonly count: number;
  readonly isLast: boolean;
}

function placingFor(
  { dice, width, height }: Scene,
  { closeness }: Brief,
  figure: Figure,
  spot: Spot,
  { place: step, count, isLast }: Rank,
  isAway: boolean,
): Placing {
  const { isBuilding = false, share, turn = 0.2 } = figure;
  // Closeness applies to people and things but not to buildings, which would otherwise outgrow the
  // scene in a portrait.
  const nearness = isBuilding ? (isLast ? 1 : 1.25) : closeness;
  const isClose = !isBuilding && nearness > CLOSE;
  // Turns the wanted height into a scale for the figure's own units. In a narrow scene the width
  // limits it: 600 by 1000 counts as 810 high.
  const size =
    (Math.min(height, width * 1.35) * share * nearness * (isLast ? 1 : 0.9)) / figure.height;
  const { foot: level, ...where } = groundFor(figure, spot, height);
  // In a close-up, the feet may be below the picture.
  const foot = isClose
    ? Math.max(level, height * 0.14 + figure.height * size)
    : level - (isLast ? 0 : height * (isBuilding ? 0.06 : 0.015));
  const alone = isClose ? 0 : dice.between(-0.14, 0.14);
  // Spreads the row over 0.46 of the width: three figures stand at 0.27, 0.5 and 0.73. A close-up
  // narrows this to 0.2.
  const aside = count > 1 ? (step * (isClose ? 0.2 : 0.46)) / (count - 1) : alone;
  // The sign is opposite to the offset, so figures left and right of the middle turn in opposite
  // directions.
  const yaw = (aside < 0 ? 1 : -1) * dice.between(0.1, 1) * turn * (isClose ? 0.6 : 1);
  return {
    ...where,
    foot,
    size,
    x: width * (0.5 + aside),
    ...(isClose && { grass: undefined }),
    view: {
      yaw: (isAway ? Math.PI : 0) + yaw,
      pitch: figure.pitch ?? (where.ground === "air" ? -0.05 : 0.09),
    },
  };
}

/**
 * Water figures use the spot's water level if it has one, otherwise the ordinary ground. Flying
 * ones are lifted to 40% of the height, unless the spot is already in the air.
 */
function groundFor({ ground }: Figure, spot: Spot, height: number): Spot {
  if (ground === "water" && spot.water) return { ...spot, ...spot.water, ground };
  if (ground === "air" && spot.ground !== "air")
    return { ...spot, foot: height * 0.4, depth: 0.45, ground };
  return spot;
}

/**
 * Two sine waves of different speeds open and close the mouth irregularly, after half a second of
 * silence.
 */
const isSpeaking = (seconds: number) =>
  seconds > 0.5 && Math.sin(seconds * 13) + Math.sin(seconds * 7.3) > 0.25;

function animateFace(
  scene: Scene,
  look: Look,
  words: string,
  action: string,
  placing: Placing,
): void {
  // The start depends on the position, between 0.8 and 2.4 seconds, so that neighbours don't blink
  // together. Each blink lasts 0.13 seconds and returns every 3.1.
  const start = 0.8 + (placing.x % 1.6);
  const blinks = (seconds: number) => seconds > start && (seconds - start) % 3.1 < 0.13;
  addMoment(scene, person(look, words, "blinking"), placing, HEAD, blinks);
  // Speech is looked for in the action, not in the words that describe the picture.
  if (!SPEAKING.test(action)) return;
  addMoment(scene, person(look, words, "talking"), placing, HEAD, isSpeaking);
}
