/*
 * Publishes the sample scripts in the `market_scripts` collection, each owned by the resident its
 * author name refers to. Position in SCRIPTS decides id and date, while contentOf turns the cast
 * into characters and the play's text, parsed by readPlay, into numbered episodes, scenes and
 * lines. An unknown author, an unreadable line or a speaker outside the cast throws and ends the
 * run, with the scripts before it already put.
 */
import type { Backend } from "../../Backend";
import type { MarketScript } from "../../market/MarketScript";
import { residentNamed } from "../people";
import { pictureUrl } from "../resources";
import { abacus } from "./abacus";
import { bus } from "./bus";
import { frame } from "./frame";
import { gloves } from "./gloves";
import { hourglass } from "./hourglass";
import { lift } from "./lift";
import { lighthouse } from "./lighthouse";
import { moon } from "./moon";
import { mugs } from "./mugs";
import { parcel } from "./parcel";
import { phone } from "./phone";
import { readPlay } from "./readPlay";
import { rules } from "./rules";
import type { SampleScript } from "./SampleScript";
import { stairs } from "./stairs";
import { studio } from "./studio";
import { swords } from "./swords";
import { teahouse } from "./teahouse";
import { umbrella } from "./umbrella";
import { wall } from "./wall";

/** The newest last. */
const SCRIPTS: readonly SampleScript[] = [
  rules,
  teahouse,
  parcel,
  swords,
  bus,
  stairs,
  umbrella,
  frame,
  phone,
  wall,
  lift,
  lighthouse,
  gloves,
  moon,
  abacus,
  studio,
  hourglass,
  mugs,
];

const APART_MS = 67 * 60 * 60_000;

export function addSampleMarketScripts({ store, clock }: Backend): void {
  const scripts = store.collection<MarketScript>("market_scripts");
  for (const [index, script] of SCRIPTS.entries()) {
    const { author, title, genre, description, tags, price } = script;
    const id = `market-script-${index + 1}`;
    // The 0.6 moves the newest script closer to now: with 18 scripts, the last is (18 - 17 - 0.6)
    // * 67 = 26.8 hours old and the first 17.4 * 67 = 1165.8 hours, about 48.6 days.
    const createdAt = clock() - (SCRIPTS.length - index - 0.6) * APART_MS;
    const [rating, ratingCount] = script.rating;
    scripts.put({
      id,
      ownerId: residentNamed(author).id,
      isPublic: true,
      title,
      genre,
      description,
      tags,
      price,
      coverUrl: pictureUrl(script.cover),
      content: contentOf(id, script, createdAt),
      rating,
      ratingCount,
      downloadCount: ratingCount * 3,
      viewCount: ratingCount * 20,
      createdAt,
      updatedAt: createdAt,
    });
  }
}

function contentOf(id: string, script: SampleScript, createdAt: number): MarketScript["content"] {
  const { title, description, genre, cast, play } = script;
  const times = { createdAt, updatedAt: createdAt };
  // Object.entries keeps the order in which the names are written, as long as none looks like a
  // whole number, so the cast's order numbers the characters.
  const characters = Object.entries(cast).map(([name, [role, text]], index) => ({
    id: `${id}-character-${index + 1}`,
    name,
    role,
    description: text,
    tags: [],
    ...times,
  }));
  // Throws rather than leaving a line without its character, so a misspelt speaker shows up as
  // soon as the samples are added.
  const characterId = (name: string) => {
    const character = characters.find((one) => one.name === name);
    if (!character) throw new Error(`${name} isn't in the cast of ${title}`);
    return character.id;
  };

  // `scenes` is taken out so that `...episode` adds only title and description.
  const episodes = readPlay(play).map(({ scenes, ...episode }, index) => {
    const episodeId = `${id}-episode-${index + 1}`;
    return {
      id: episodeId,
      episodeNumber: index + 1,
      ...episode,
      scenes: scenes.map(({ lines, ...scene }, at) => {
        const sceneId = `${episodeId}-scene-${at + 1}`;
        const dialogues = lines.map(({ speaker, action, words }, line) => ({
          id: `${sceneId}-line-${line + 1}`,
          characterId: characterId(speaker),
          characterName: speaker,
          action,
          content: words,
        }));
        return { id: sceneId, sceneNumber: at + 1, ...scene, dialogues };
      }),
      ...times,
    };
  });
  return { id, title, description, genre, characters, episodes, ...times };
}
