import { type CharacterModel, isNamed } from "../api/scripts/CharacterModel";
import type { ScriptModel } from "../api/scripts/ScriptModel";
import { changePart } from "./changePart";

/** The script's setting that lists the former names of characters, since some texts still contain those. */
const SETTING = "formerNames";

/** Shorter names aren't remembered, since they may also occur within other words. */
const SHORTEST = 2;

/**
 * The first of Unicode's private characters. Texts hardly ever contain these, so they can stand in for names.
 */
const FIRST_SIGN = 0xe000;
const SIGN_COUNT = 6400;

type FormerNames = Readonly<Record<string, readonly string[]>>;

const formerNamesIn = ({ settings }: ScriptModel): FormerNames =>
  (settings?.[SETTING] as FormerNames | undefined) ?? {};

/**
 * Notes a name that a character loses by a renaming, so that prompts with this name still get the
 * character's face.
 */
export function rememberName(script: ScriptModel, character: CharacterModel): ScriptModel {
  const { id, name } = character;
  const names = formerNamesIn(script);
  const known = names[id] ?? [];
  if (!isNamed(character) || name.length < SHORTEST || known.includes(name)) return script;
  const changed = { ...names, [id]: [...known, name] };
  return script.copyWith({ settings: { ...script.settings, [SETTING]: changed } });
}

/** If the former name `isShared` with somebody without a card, only lines with the character's id follow. */
export function renameCharacter(
  script: ScriptModel,
  id: string,
  name: string,
  isShared = false,
): ScriptModel {
  const character = script.characters.find((each) => each.id === id);
  if (!character || character.name === name) return script;
  const named = renameSpeaker(script, character, name, script.characters, isShared);
  return changePart(named, id, { name });
}

/** Gives the speakers their names from `cast`, where the lines still have names from the `earlier` version. */
export function renameSpeakers(
  script: ScriptModel,
  earlier: ScriptModel,
  cast = script.characters,
): ScriptModel {
  const names = new Map(cast.map(({ id, name }) => [id, name]));
  return earlier.characters.reduce((rest, former) => {
    const name = names.get(former.id) ?? former.name;
    return name === former.name ? rest : renameSpeaker(rest, former, name, cast);
  }, script);
}

function renameSpeaker(
  script: ScriptModel,
  { id, name: former }: CharacterModel,
  name: string,
  cast: readonly CharacterModel[],
  isShared = false,
): ScriptModel {
  const isTheirsAlone =
    !isShared && former !== "" && cast.every((each) => each.id === id || each.name !== former);

  const episodes = script.episodes.map((episode) => {
    const scenes = episode.scenes.map((scene) => {
      const dialogues = scene.dialogues.map((line) =>
        line.characterName === former && (isTheirsAlone || line.characterId === id)
          ? line.copyWith({ characterId: id, characterName: name })
          : line,
      );
      return isSameList(dialogues, scene.dialogues) ? scene : scene.copyWith({ dialogues });
    });
    return isSameList(scenes, episode.scenes) ? episode : episode.copyWith({ scenes });
  });
  return isSameList(episodes, script.episodes) ? script : script.copyWith({ episodes });
}

const isSameList = <Item>(one: readonly Item[], other: readonly Item[]) =>
  one.every((item, index) => item === other[index]);

export const withCurrentNames = (text: string, script: ScriptModel): string =>
  replaceNames(text, script, ({ name }) => name);

/**
 * Replaces the names of characters in a text with placeholders, so that a renaming doesn't count as a change.
 */
export const withoutNames = (text: string, script: ScriptModel): string =>
  replaceNames(text, script, signOf);

export function replaceNames(
  text: string,
  script: ScriptModel,
  replacement: (character: CharacterModel) => string,
): string {
  const { characters } = script;
  const taken = new Set(characters.map(({ name }) => name));
  const formerNames = formerNamesIn(script);
  const names = characters
    .flatMap((character) => [
      { name: character.name, character },
      ...(formerNames[character.id] ?? [])
        .filter((name) => !taken.has(name))
        .map((name) => ({ name, character })),
    ])
    .filter(({ name }) => name)
    .toSorted((one, other) => other.name.length - one.name.length);
  // First puts in placeholders, since a new name may contain a former one.
  const signed = names.reduce(
    (rest, { name, character }) => rest.replaceAll(name, signOf(character)),
    text,
  );
  return characters.reduce(
    (rest, character) => rest.replaceAll(signOf(character), replacement(character)),
    signed,
  );
}

const signOf = ({ id }: CharacterModel): string =>
  String.fromCharCode(
    FIRST_SIGN + [...id].reduce((sum, sign) => (sum * 31 + sign.charCodeAt(0)) % SIGN_COUNT, 0),
  );
