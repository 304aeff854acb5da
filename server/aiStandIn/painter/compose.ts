/*
 * Builds a complete scene from words, a seed and reference pictures. The words become a brief, the
 * brief decides light and style, and the place is painted before the figures, which need the spot
 * that it returns. Nearly every step adds to the same `Scene`, so their order decides what lies
 * over what. The same job and references repeat the same draws.
 */
import { Dice } from "../../media/Dice";
import { clear, mix } from "./colour";
import type { Size } from "../../media/svg";
import type { Brief } from "./Brief";
import { readBrief } from "./readBrief";
import { lightAt } from "./light";
import { overhang } from "./overhang";
import { paintPlace } from "./places/places";
import { Scene } from "./Scene";
import { hangDisc, paintView, placeCutout } from "./photo";
import type { Reference } from "./reference";
import { seat } from "./seat";
import { applyStyle, type Style, type StyleName, STYLES } from "./styles";
import { fillAir, raiseBirds, raiseLanterns } from "./weather";

export interface SceneJob {
  readonly words: string;
  readonly seed: string;
  readonly pixels: Size;
  /** The id of the scene in a script that the picture is for. */
  readonly setting?: string | undefined;
  readonly isFilm?: boolean;
  readonly action?: string;
  readonly manner?: StyleName | undefined;
}

export function compose(
  { words, seed, pixels, isFilm = false, action = words, manner, setting }: SceneJob,
  references: readonly Reference[] = [],
): Scene {
  const dice = new Dice(seed);
  const cast = references.flatMap((reference) =>
    reference.kind === "person" && !words.includes("没有人物") ? [reference.look] : [],
  );
  // Pictures with the same `setting` start from the same draws for brief and light, even if their
  // seeds differ. Without one, `world` and `dice` are the same object, so draws made here shift
  // the later ones.
  const world = setting ? new Dice(setting) : dice;
  const read = readBrief(words, world, cast.length > 0);
  // A style found in the words wins over `manner`.
  const brief: Brief = { ...read, style: read.style ?? manner };
  const light = lightAt(brief.hour, brief.weather, world);
  const style: Style = brief.style ? STYLES[brief.style] : {};
  const scene = new Scene(pixels, { ...light, ...style.light?.(light) }, dice, isFilm);
  const view = references.find((reference) => reference.kind === "view");
  const thing = references.find((reference) => reference.kind === "thing");
  // A view becomes the surroundings only if the brief has figures to stand in it. Otherwise the
  // place is painted from the brief and the view is hung in it as a disc.
  const isWorld = view && brief.figures.length > 0;
  const spot = isWorld ? paintView(scene, view.image) : paintPlace(scene, brief);
  if (view && !isWorld) hangDisc(scene, view.image);
  if (brief.closeness > 2 && brief.figures.length > 0) scene.soften(3);
  raiseLanterns(scene, brief);
  raiseBirds(scene, brief);
  // A thing takes the spot of the figures, so nobody is seated beside it.
  if (thing) placeCutout(scene, thing, spot);
  else scene.cast.push(...seat(scene, brief, spot, { cast, name: seed, action, setting }));
  if (brief.closeness < 2 && !isWorld) overhang(scene, brief);
  fillAir(scene, brief);
  scene.merge();
  if (brief.style) applyStyle(scene, brief.style);
  shadeEdges(scene);
  return scene;
}

/**
 * Darkens the edges with a gradient that leaves the middle clear. At 90 by 160 it starts 37.8 from
 * the centre and would reach its full 0.34 at about 106.5, beyond the corners.
 */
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
