/*
 * Carries out the painting and film jobs by connecting the modules that do the work. For a still,
 * sources become references, `compose` makes a scene of them, and `print` encodes the result with
 * a thumbnail. Film parts and covers get their scenes from `setUp`, which remembers those of the
 * latest film in `set`. The dice made here are seeded from the job's own data, so that repeating a
 * job repeats its choices.
 */
import { type Canvas, createCanvas, type Image } from "@napi-rs/canvas";
import { Dice } from "../../media/Dice";
import { openPicture } from "../../media/openPicture";
import type { Size } from "../../media/svg";
import { readBrief } from "./readBrief";
import { compose } from "./compose";
import { joinFilms, joinParts } from "./joinClips";
import { lookFor, type Look } from "./figures/person";
import { filmPart, travelOf } from "./film";
import { lightAt } from "./light";
import { imprintOf } from "./imprint";
import { FRAMES_PER_SECOND } from "./pace";
import { openGalaxy, paintPicture } from "./photo";
import { readReference, type Reference } from "./reference";
import { render, still } from "./render";
import { repaint, type RepaintJob } from "./repaint";
import { Scene } from "./Scene";
import { applyStyle, type StyleName } from "./styles";
import { ambience, mixed, music } from "./sound";
import { fillAir, raiseLanterns } from "./weather";

/** Somebody's looks, a name by which to invent looks, or a reference picture. */
export type Source =
  | { readonly look: Look }
  | { readonly name: string; readonly words: string }
  | { readonly bytes: Uint8Array; readonly isFace: boolean; readonly words: string };

/** The same job gives the same picture. */
export interface PictureJob {
  readonly words: string;
  readonly seed: string;
  readonly pixels: Size;
  readonly sources: readonly Source[];
  /** The style, if the words ask for none. */
  readonly manner?: StyleName | undefined;
  /** The id of the scene in a script that the picture is for. */
  readonly setting?: string | undefined;
}

export interface Print {
  readonly bytes: Uint8Array;
  readonly thumbnail: Uint8Array;
}

export interface Picture extends Print {
  readonly cast: readonly Look[];
  /** Serves to recognise copies of the picture. */
  readonly imprint: readonly number[];
}

export type Frame = PictureJob | { readonly picture: Uint8Array; readonly words?: string };

export interface FilmJob {
  readonly id: string;
  readonly words: string;
  readonly pixels: Size;
  readonly seconds: number;
  readonly first: Frame;
  readonly last?: Frame | undefined;
}

interface PartsJob extends FilmJob {
  readonly parts: readonly Uint8Array[];
  readonly voice?: Uint8Array | undefined;
}

export interface JoinJob {
  readonly films: readonly Uint8Array[];
  readonly seconds: number;
  readonly seed: string;
}

/** Larger pictures are painted with this many pixels and then enlarged, to save time. */
const MOST_PIXELS = 2_100_000;
const THUMBNAIL_SIDE = 480;
const QUALITY = 90;

export const JOBS = {
  async paint(job: PictureJob): Promise<Picture> {
    const references = await referencesIn(job);
    const scene = compose({ ...job, pixels: paintable(job.pixels) }, references);
    const painted = still(scene);
    const { cast } = scene;
    // The imprint is taken from the canvas as painted, before `print` enlarges it or JPEG changes
    // its colours.
    return { ...(await print(painted, job.pixels)), cast, imprint: imprintOf(painted) };
  },

  async repaint({ picture, ...job }: RepaintJob & { readonly picture: Uint8Array }) {
    const image = await openPicture(picture);
    return print(repaint(image, { ...job, pixels: paintable(job.pixels) }), job.pixels);
  },

  async filmPart({ part, ...job }: FilmJob & { readonly part: number }) {
    const { words, id, pixels, seconds } = job;
    const { scene, ending } = await setUp(job);
    // This calls the imported function, not the method around it: a method's name is not in scope
    // in its own body.
    return filmPart(
      { scene, ending, pixels, travel: travelOf(words, id), frames: seconds * FRAMES_PER_SECOND },
      part,
    );
  },

  joinParts({ parts, voice, id, seconds, words, first }: PartsJob) {
    const dice = new Dice(id);
    // A first frame that was painted from words is read again with its own seed, so the ambience
    // follows the words behind the picture. A frame that is a finished picture has no seed, and
    // the film's words are used instead.
    const brief =
      "seed" in first ? readBrief(first.words, new Dice(first.seed)) : readBrief(words, dice);
    const sound = ambience(brief, seconds, dice);
    // Music is left out when there is a voice; `joinParts` then also turns the ambience down.
    return joinParts(parts, voice ? sound : mixed(sound, music(seconds, dice)), voice);
  },

  async cover(job: FilmJob) {
    const { scene } = await setUp(job);
    const canvas = createCanvas(job.pixels.width, job.pixels.height);
    render(scene, canvas);
    return canvas.encode("jpeg", QUALITY);
  },

  async measure(picture: Uint8Array): Promise<Size> {
    const { width, height } = await openPicture(picture);
    return { width, height };
  },

  // A picture that can't be opened gives an empty imprint instead of an error. `isCopy` then
  // compares with undefined, which gives NaN, so it matches no original that has values.
  imprint: (picture: Uint8Array) => openPicture(picture).then(imprintOf, () => []),

  joinFilms: ({ films, seconds, seed }: JoinJob) =>
    joinFilms(films, music(seconds, new Dice(seed))),
};

/**
 * Holds the promise and not its result, so parts of one film requested at the same time share a
 * single build. Only the id is compared: jobs with the same id must agree in words, frames and
 * size. Another id replaces the entry.
 */
let set:
  | { readonly id: string; readonly scenes: Promise<{ scene: Scene; ending: Scene | undefined }> }
  | undefined;

function setUp({ id, words, pixels, first, last }: FilmJob) {
  if (set?.id !== id) {
    const build = async () => ({
      scene: await sceneFor(first, words, pixels),
      ending: last && (await sceneFor(last, words, pixels)),
    });
    set = { id, scenes: build() };
  }
  return set.scenes;
}

/**
 * Makes a scene from a finished picture, with effects added on top, or composes a new one from a
 * picture job. Lanterns, galaxy and style follow the words of the frame, while rain and snow
 * follow `action`, the words of the film.
 */
async function sceneFor(frame: Frame, action: string, pixels: Size): Promise<Scene> {
  if ("picture" in frame) {
    const words = frame.words ?? "";
    const dice = new Dice(action);
    const brief = readBrief(words, dice);
    const scene = new Scene(pixels, lightAt(brief.hour, brief.weather, dice), dice, true);
    paintPicture(scene, await openPicture(frame.picture));
    if (frame.words) raiseLanterns(scene, brief);
    if (brief.place === "space") openGalaxy(scene);
    if (/[雨雪]/.test(action)) fillAir(scene, readBrief(action, dice));
    if (brief.style) applyStyle(scene, brief.style);
    return scene;
  }
  // The larger ratio makes the scene cover the film in both directions. A 1000 x 1000 picture for
  // a 1280 x 720 film gets 1.28 and becomes 1280 x 1280, with height to spare.
  const cover = Math.max(pixels.width / frame.pixels.width, pixels.height / frame.pixels.height);
  return compose(
    { ...frame, pixels: scaled(frame.pixels, cover), isFilm: true, action },
    await referencesIn(frame),
  );
}

async function referencesIn({ sources }: PictureJob): Promise<Reference[]> {
  // Keeps the order of the sources, though a picture that can't be opened drops out and the later
  // ones move up.
  const references = await Promise.all(sources.map(referenceIn));
  return references.filter((reference) => reference !== undefined);
}

async function referenceIn(source: Source): Promise<Reference | undefined> {
  if ("look" in source) return { kind: "person", look: source.look };
  if ("name" in source)
    return { kind: "person", look: lookFor(source.words, new Dice(source.name)) };
  const { bytes, isFace, words } = source;
  // One unreadable reference shouldn't fail the whole job, so the error becomes undefined here.
  const image: Image | undefined = await openPicture(bytes).catch(() => undefined);
  return image && readReference(image, words, new Dice(`${bytes.length}`), isFace);
}

/**
 * Scales both sides by the square root, as the limit is on the area: 2400 x 1600 becomes 1775 x
 * 1183. Smaller sizes stay as they are.
 */
const paintable = (pixels: Size): Size =>
  scaled(pixels, Math.min(1, Math.sqrt(MOST_PIXELS / (pixels.width * pixels.height))));

async function print(painted: Canvas, pixels: Size): Promise<Print> {
  const { width, height } = pixels;
  // Enlarges only what `paintable` had reduced. The thumbnail's shorter side is 480 at most, so
  // 1920 x 1080 gives 853 x 480, and small pictures are not blown up.
  const picture = painted.width < width ? resized(painted, pixels) : painted;
  const thumbnail = resized(
    picture,
    scaled(pixels, Math.min(1, THUMBNAIL_SIDE / Math.min(width, height))),
  );
  return {
    bytes: await picture.encode("jpeg", QUALITY),
    thumbnail: await thumbnail.encode("jpeg", 84),
  };
}

const scaled = ({ width, height }: Size, scale: number): Size => ({
  width: Math.round(width * scale),
  height: Math.round(height * scale),
});

function resized(picture: Canvas, { width, height }: Size): Canvas {
  const canvas = createCanvas(width, height);
  const pen = canvas.getContext("2d");
  pen.imageSmoothingQuality = "high";
  pen.drawImage(picture, 0, 0, width, height);
  return canvas;
}
