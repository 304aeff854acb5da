/*
 * Picks sample clips for texts, finds covers for videos, and joins clips into one video. A joined
 * video needs no record, as its address holds the names of its clips: `joinedUrl` writes them with
 * hyphens between, and `joinedVideo` splits them again and reads the files. SIZES decides which
 * clip names count as known.
 */
import { existsSync, readFileSync } from "node:fs";
import { fileURLToPath } from "node:url";
import { Refusal } from "../Refusal";
import { Dice } from "./Dice";
import { joinMp4 } from "./joinMp4";
import type { Size } from "./svg";

const FILM_FOLDER = fileURLToPath(new URL("./films", import.meta.url));
const CLIP_FOLDER = fileURLToPath(new URL("./clips", import.meta.url));
export const CLIP_SECONDS = 5;

export interface Clip extends Size {
  readonly url: string;
  readonly coverUrl: string;
}

const LANDSCAPE = { width: 640, height: 360 };
const PORTRAIT = { width: 360, height: 640 };
/**
 * Sizes are compared by identity, so an entry must use one of the two constants, not an equal
 * literal. Names may hold only a to z, as hyphens separate them in joined addresses.
 */
const SIZES: Readonly<Record<string, Size>> = {
  harbour: LANDSCAPE,
  city: PORTRAIT,
  lanterns: PORTRAIT,
};

const LONGEST_JOIN = 60;

/** The clip that a text stands for, the same each time. */
export function clipFor(text: string, isPortrait: boolean): Clip {
  const size = isPortrait ? PORTRAIT : LANDSCAPE;
  // Portrait leaves `city` and `lanterns` to pick from, landscape only `harbour`. Another entry
  // here can change the clip that a text gets.
  const name = new Dice(text).pick(Object.keys(SIZES).filter((each) => SIZES[each] === size));
  return { ...size, url: `/media/clips/${name}.mp4`, coverUrl: `/media/clips/${name}.jpg` };
}

/** A picture from one of the server's own videos; from the first clip, where several are joined. */
export function coverOf(videoUrl: string): string | undefined {
  const film = /\/media\/films\/([a-z\d/-]+?)(?:\.mp4|\/index\.m3u8)$/.exec(videoUrl)?.[1];
  if (film && existsSync(`${FILM_FOLDER}/${film}.webp`)) return `/media/films/${film}.webp`;
  // Captures up to the first hyphen, so `city-lanterns.mp4` gets the cover of `city`.
  const name = /\/media\/(?:clips|joined)\/([a-z]+)[a-z-]*\.mp4$/.exec(videoUrl)?.[1];
  return name && Object.hasOwn(SIZES, name) ? `/media/clips/${name}.jpg` : undefined;
}

/** The address under which the clips play as one video. */
export function joinedUrl(videoUrls: readonly string[]): string {
  const names = videoUrls.map(nameIn).filter((name) => name !== undefined);
  // `nameIn` gives undefined for a foreign address, so a shorter list means that at least one was
  // refused.
  if (names.length < videoUrls.length) throw new Refusal(400, "只能拼接在澜朵生成的视频");
  if (names.length < 2) throw new Refusal(400, "至少需要2个视频才能进行拼接");
  if (names.length > LONGEST_JOIN) throw new Refusal(400, `最多拼接${LONGEST_JOIN}个视频`);
  if (names.some((name) => SIZES[name] !== SIZES[names[0]!]))
    throw new Refusal(400, "画面比例不同的视频无法拼接");
  return `/media/joined/${names.join("-")}.mp4`;
}

/** The video at an address that `joinedUrl` gave. */
export function joinedVideo(file: string): Buffer {
  const names = file.replace(/\.mp4$/, "").split("-");
  // Called only for its checks, which throw before any file is read.
  joinedUrl(names.map((name) => `/media/clips/${name}.mp4`));
  return joinMp4(names.map((name) => readFileSync(`${CLIP_FOLDER}/${name}.mp4`)));
}

function nameIn(videoUrl: string): string | undefined {
  const name = /\/media\/clips\/([a-z]+)\.mp4$/.exec(videoUrl)?.[1];
  return name && Object.hasOwn(SIZES, name) ? name : undefined;
}
