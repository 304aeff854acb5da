import { type CharacterModel, isNamed } from "../api/scripts/CharacterModel";
import { EpisodeModel } from "../api/scripts/EpisodeModel";
import type { ScriptModel } from "../api/scripts/ScriptModel";
import { RecordReader } from "../kernel/RecordReader";

/** Fields that may name somebody. */
const TELLING = new Set([
  "title",
  "description",
  "location",
  "stageDirection",
  "characterName",
  "content",
  "action",
  "image_prompt",
  "video_prompt",
]);

/** A single sign stands in too many other words. */
const SHORTEST_IN_TEXTS = 2;

/**
 * Has the script call a character by their new name wherever it had the `former` one: by that name lines
 * belong to them, and pictures get their face.
 */
export function followName(
  script: ScriptModel,
  character: CharacterModel,
  former: string,
): ScriptModel {
  const { id, name } = character;
  const others = script.characters.filter((other) => other.id !== id).map((other) => other.name);
  const wereNamed = isNamed(character) && isNamed(character.copyWith({ name: former }));
  // Two people's lines would become one's for good.
  const isShared = others.includes(former) || others.includes(name);
  if (name === former || !wereNamed || isShared) return script;

  const longerNames = [name, ...others].filter((each) => each.includes(former));
  const follow = (text: string) => {
    if (former.length < SHORTEST_IN_TEXTS) return text === former ? name : text;
    return replaceBetween(longerNames, text, former, name);
  };
  const read = (key: string, value: unknown) =>
    typeof value === "string" && TELLING.has(key) ? follow(value) : value;
  const episodes = script.episodes.map((episode) => {
    const map = JSON.stringify(episode.toMap());
    if (!map.includes(former)) return episode;
    return EpisodeModel.fromMap(new RecordReader(JSON.parse(map, read)));
  });
  const characters = script.characters.map((each) =>
    each.description.includes(former)
      ? each.copyWith({ description: follow(each.description) })
      : each,
  );
  return script.copyWith({ description: follow(script.description), characters, episodes });
}

/** The same for all who were called otherwise in a `former` script. */
export const followNames = (script: ScriptModel, former: ScriptModel): ScriptModel =>
  former.characters.reduce((whole, { id, name }) => {
    const character = whole.characters.find((each) => each.id === id);
    return character ? followName(whole, character, name) : whole;
  }, script);

/** Leaves longer names alone that hold the one to be replaced. */
function replaceBetween(
  [first, ...others]: readonly string[],
  text: string,
  from: string,
  to: string,
): string {
  if (first === undefined) return text.replaceAll(from, () => to);
  const pieces = text.split(first).map((piece) => replaceBetween(others, piece, from, to));
  return pieces.join(first);
}
