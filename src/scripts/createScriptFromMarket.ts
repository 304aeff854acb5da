/*
 * Turns content bought on the market into a new script of the current person. The content may come
 * in many shapes, so it is read as unknown data: lists may hold records or plain text, and missing
 * names, numbers and places are filled in. What has been read then gets new ids, and the result is
 * put into a blank script, saved and closed. Content without a list of episodes gets a first
 * episode made from its outline or other facts.
 */
import { CharacterModel } from "../api/scripts/CharacterModel";
import { EpisodeModel } from "../api/scripts/EpisodeModel";
import { SceneModel } from "../api/scripts/SceneModel";
import type { ScriptMarketItem } from "../api/scriptMarket";
import type { ScriptModel } from "../api/scripts/ScriptModel";
import { now } from "../kernel/clock";
import { isRecord, RecordReader } from "../kernel/RecordReader";
import { withNewId } from "./changePart";
import { numberedTitle } from "./episodeTitle";
import { openScript } from "./openScript";

type Content = Readonly<Record<string, unknown>>;
type Offer = Pick<ScriptMarketItem, "id" | "title" | "description" | "genre" | "coverImage">;

const SUMMARY_LENGTH = 100;

/**
 * Tells the caller where the new script is and whether the save succeeded, since an id is returned
 * in either case.
 */
export interface ImportedScript {
  readonly id: string;
  readonly isSaved: boolean;
}

export async function createScriptFromMarket(
  offer: Offer,
  content: Content,
): Promise<ImportedScript> {
  const work = await openScript();
  // The result of scriptFrom has no id, so the script keeps the one of the blank it is copied
  // from.
  work.change((blank) => blank.copyWith(scriptFrom(offer, content)));
  const isSaved = await work.save();
  // Ended only after the save has been awaited.
  work.end();
  return { id: work.script.id, isSaved };
}

function scriptFrom(offer: Offer, content: Content): Partial<ScriptModel> {
  const record = new RecordReader(content);
  // The default lead stands in only where the content has no list. An empty list stays empty.
  const cast = readParts(record.value("characters"), asCharacter, readCharacter) ?? [LEAD];
  const episodes = readParts(record.value("episodes"), asEpisode, readEpisode);
  return {
    title: offer.title || "导入剧本",
    description: offer.description,
    genre: offer.genre || "其他",
    coverImageUrl: offer.coverImage,
    status: "imported",
    ...withOwnIds(cast, episodes ?? [beginningOf(record)]),
    settings: {
      market_script_id: offer.id,
      import_source: "market",
      imported_at: new Date(now()).toISOString(),
    },
  };
}

/**
 * These three say which field a plain text fills: a name for characters, a title for episodes, a
 * description for scenes.
 */
const asCharacter = (name: string) => ({ name, description: "导入的角色" });
const asEpisode = (title: string) => ({ title, description: "剧集内容" });
const asScene = (description: string) => ({ description });

/**
 * Returns undefined for anything but a list, so that callers can tell a missing list from an empty
 * one and choose their own default.
 */
function readParts<Part>(
  list: unknown,
  fromText: (text: string) => object,
  read: (part: RecordReader, number: number) => Part,
): Part[] | undefined {
  if (!Array.isArray(list)) return undefined;
  // An entry that is no record, even a number or null, is read as text. Numbers count from 1, so
  // the second entry gets 2.
  return list.map((part, index) =>
    read(new RecordReader(isRecord(part) ? part : fromText(String(part))), index + 1),
  );
}

/**
 * One object serves all imports, which works because withOwnIds copies it with a new id each time.
 */
const LEAD = new CharacterModel({ name: "主角", role: "主角", description: "剧本主角" });

const OPENING = new SceneModel({
  sceneNumber: 1,
  location: "未指定地点",
  timeOfDay: "白天",
  description: "开场场景",
});

/**
 * A character whose name is blank is called after their place, so the third becomes "角色3".
 */
function readCharacter(record: RecordReader, number: number): CharacterModel {
  const character = CharacterModel.fromMap(record);
  return character.copyWith({
    name: character.name.trim() || `角色${number}`,
    role: character.role || "角色",
  });
}

/**
 * The place in the list decides the number, whatever the content says, so that numbers run from 1
 * without gaps or duplicates.
 */
function readEpisode(record: RecordReader, episodeNumber: number): EpisodeModel {
  const episode = EpisodeModel.fromMap(record);
  // Three cases follow: a list is used even if empty, a "scenes" value that is no list gives the
  // opening scene, and a record without that key gives no scenes.
  const scenes = readParts(record.value("scenes"), asScene, readScene);
  return episode.copyWith({
    episodeNumber,
    title: episode.title.trim() || numberedTitle(episodeNumber),
    scenes: scenes ?? ("scenes" in record.source ? [OPENING] : []),
    // The seller's video is no part of the script.
    finalVideoUrl: undefined,
    status: "draft",
  });
}

/**
 * Unlike an episode, a scene keeps its own number and takes its place in the list only if that
 * number is missing or 0.
 */
function readScene(record: RecordReader, number: number): SceneModel {
  const scene = SceneModel.fromMap(record);
  return scene.copyWith({
    sceneNumber: scene.sceneNumber || number,
    location: scene.location || "未指定地点",
    timeOfDay: scene.timeOfDay || "白天",
  });
}

function beginningOf(record: RecordReader): EpisodeModel {
  // The facts are gathered only if none of these fields yields a text. They can be empty too,
  // which leads to the default description below.
  const outline = record.optionalText("outline", "story", "description") ?? factsIn(record);
  // The dots are added even if nothing was cut off.
  const description = outline ? `${outline.slice(0, SUMMARY_LENGTH)}...` : "默认剧集";
  return new EpisodeModel({ episodeNumber: 1, title: "第一集", description, scenes: [OPENING] });
}

/**
 * Skips facts without a text. A title "雨夜" gives "剧本标题：雨夜" and a line break.
 */
function factsIn(record: RecordReader): string {
  const facts = { 剧本标题: "title", 题材: "genre", 剧情简介: "summary" };
  return Object.entries(facts)
    .filter(([, name]) => record.text(name))
    .map(([label, name]) => `${label}：${record.text(name)}\n`)
    .join("\n");
}

/** Gives all parts new ids, since those in the content belong to the seller's own script. */
function withOwnIds(cast: readonly CharacterModel[], episodes: readonly EpisodeModel[]) {
  // Keeps the order of the cast, since idOf carries a position in one list over to the other.
  const characters = cast.map(withNewId);
  // If two characters share a former id, the first gets the lines. An unknown id is found at -1,
  // where there is no character, and becomes empty, so no line keeps an id from the seller's
  // script.
  const idOf = (former: string) => characters[cast.findIndex(({ id }) => id === former)]?.id ?? "";
  return {
    characters,
    episodes: episodes.map((episode) =>
      withNewId(episode).copyWith({
        scenes: episode.scenes.map((scene) =>
          withNewId(scene).copyWith({
            dialogues: scene.dialogues.map((line) =>
              withNewId(line).copyWith({ characterId: line.characterId && idOf(line.characterId) }),
            ),
          }),
        ),
      }),
    ),
  };
}
