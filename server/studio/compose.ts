import { Dice } from "../media/Dice";
import { clear, mix } from "./colour";
import type { Size } from "../media/svg";
import { type Brief, readBrief } from "./Brief";
import { type Figure, figureOf, type FigureKind } from "./figures/catalogue";
import { lookFor, type Look, person } from "./figures/person";
import { lightAt } from "./light";
import { overhang } from "./overhang";
import { paintPlace } from "./places/places";
import { Scene } from "./Scene";
import { hangDisc, paintView, placeCutout } from "./photo";
import type { Reference } from "./reference";
import { addMoment, place, type Placing, type Spot } from "./stage";
import { applyStyle, type Style, type StyleName, STYLES } from "./styles";
import { fillAir, raiseBirds, raiseLanterns } from "./weather";

export interface Order {
  readonly words: string;
  /** The same seed and words give the same picture. */
  readonly seed: string;
  readonly pixels: Size;
  /** Faces then move. */
  readonly isFilm?: boolean;
  /** What people do in it, if the words only say what there is. */
  readonly action?: string;
  /** The style, if the words ask for none. */
  readonly manner?: StyleName | undefined;
}

/** Where a head is on a standing person, in its units. */
const HEAD = { bottom: 148, top: 268 };

/** Builds the scene that a text asks for, with whom and what the references show. */
export function compose(
  { words, seed, pixels, isFilm = false, action = words, manner }: Order,
  references: readonly Reference[] = [],
): Scene {
  const dice = new Dice(seed);
  const cast = references.flatMap((reference) =>
    reference.kind === "person" ? [reference.look] : [],
  );
  const read = readBrief(words, dice, cast.length > 0);
  const brief: Brief = { ...read, style: read.style ?? manner };
  const light = lightAt(brief.hour, brief.weather, dice);
  const style: Style = brief.style ? STYLES[brief.style] : {};
  const scene = new Scene(pixels, { ...light, ...style.light?.(light) }, dice, isFilm);
  const view = references.find((reference) => reference.kind === "view");
  const thing = references.find((reference) => reference.kind === "thing");
  const isWorld = view && brief.figures.length > 0;
  const spot = isWorld ? paintView(scene, view.image) : paintPlace(scene, brief);
  if (view && !isWorld) hangDisc(scene, view.image);
  if (brief.closeness > 2 && brief.figures.length > 0) scene.soften(3);
  raiseLanterns(scene, brief);
  raiseBirds(scene, brief);
  if (thing) placeCutout(scene, thing, spot);
  else seat(scene, brief, spot, cast, action);
  if (brief.closeness < 2 && !isWorld) overhang(scene, brief);
  fillAir(scene, brief);
  scene.merge();
  if (brief.style) applyStyle(scene, brief.style);
  shadeEdges(scene);
  return scene;
}

/** Puts everybody where there is room: buildings behind, the first named in front and larger. */
function seat(scene: Scene, brief: Brief, spot: Spot, cast: readonly Look[], action: string): void {
  const { dice, width, height, light } = scene;
  const { words, closeness } = brief;
  const isDim = light.hour === "night" || light.hour === "dusk" || light.weather === "rain";
  const people: FigureKind[] = cast.slice(1, 3).map(() => "person");
  const kinds = [...brief.figures, ...people].toSorted(
    (a, b) => Number(figureOf(b).isBuilding ?? false) - Number(figureOf(a).isBuilding ?? false),
  );
  const side = dice.chance(0.5) ? 1 : -1;
  let actor = 0;
  for (const [index, kind] of kinds.entries()) {
    const figure = figureOf(kind);
    const isLast = index === kinds.length - 1;
    const nearness = figure.isBuilding ? (isLast ? 1 : 1.25) : closeness;
    const isClose = !figure.isBuilding && nearness > 1.3;
    const size =
      (Math.min(height, width * 1.35) * figure.share * nearness * (isLast ? 1 : 0.9)) /
      figure.height;
    const { foot: level, ...where } = groundFor(figure, spot, height);
    // Close by, the feet are below the picture, and the eyes in its upper half.
    const foot = isClose
      ? Math.max(level, height * 0.14 + figure.height * size)
      : level - (isLast ? 0 : height * (figure.isBuilding ? 0.06 : 0.015));
    const step = 0.46 / Math.max(1, kinds.length - 1);
    const spread =
      kinds.length > 1
        ? side * (index - (kinds.length - 1) / 2) * step
        : isClose
          ? 0
          : dice.between(-0.14, 0.14);
    const isAway =
      kind === "person" &&
      (/背影|远眺|眺望|望着|看海|走向|离开/.test(words) || (closeness < 1 && dice.chance(0.6)));
    const turn =
      (spread < 0 ? 1 : -1) * dice.between(0.1, 1) * (figure.turn ?? 0.2) * (isClose ? 0.6 : 1);
    const look = kind === "person" ? (cast[actor++] ?? lookFor(words, dice)) : undefined;
    const placing = {
      ...where,
      foot,
      size,
      x: width * (0.5 + spread),
      ...(isClose && { grass: undefined }),
      view: {
        yaw: (isAway ? Math.PI : 0) + turn,
        pitch: figure.pitch ?? (where.ground === "air" ? -0.05 : 0.09),
      },
    };
    place(scene, figure.make({ dice, words, isDim, look }), placing);
    if (scene.isFilm && look && !isAway && !brief.style)
      animateFace(scene, look, words, action, placing);
  }
}

const SPEAKING = /说|讲|唱|喊|问|答|口型|对话|台词|念/;

/** Blinks now and then, and speaks if the words say so. */
function animateFace(
  scene: Scene,
  look: Look,
  words: string,
  action: string,
  placing: Placing,
): void {
  const start = scene.dice.between(0.8, 2.4);
  addMoment(
    scene,
    person(look, words, "blinking"),
    placing,
    HEAD,
    (seconds) => seconds > start && (seconds - start) % 3.1 < 0.13,
  );
  if (SPEAKING.test(action))
    addMoment(
      scene,
      person(look, words, "talking"),
      placing,
      HEAD,
      (seconds) => seconds > 0.5 && Math.sin(seconds * 13) + Math.sin(seconds * 7.3) > 0.25,
    );
}

/** Boats go on the water, birds and balloons into the air, and everybody else where there is room. */
function groundFor({ ground }: Figure, spot: Spot, height: number): Spot {
  if (ground === "water" && spot.water) return { ...spot, ...spot.water, ground };
  if (ground === "air" && spot.ground !== "air")
    return { ...spot, foot: height * 0.4, depth: 0.45, ground };
  return spot;
}

/** Leads the eye to the middle. */
function shadeEdges(scene: Scene): void {
  const { width, height, light } = scene;
  scene.paint(
    1,
    (pen) => {
      const shade = pen.createRadialGradient(
        width / 2,
        height * 0.48,
        Math.min(width, height) * 0.42,
        width / 2,
        height * 0.5,
        Math.hypot(width, height) * 0.58,
      );
      shade.addColorStop(0, clear(light.shade, 0));
      shade.addColorStop(1, clear(mix(light.shade, "#14102c", 0.7), 0.34));
      pen.fillStyle = shade;
      pen.fillRect(0, 0, width, height);
    },
    { isFixed: true },
  );
}
