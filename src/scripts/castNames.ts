import { type CharacterModel, isNamed } from "../api/scripts/CharacterModel";
import type { ScriptModel } from "../api/scripts/ScriptModel";
import { changePart } from "./changePart";

/** Among the settings: what characters were called before, by their ids. Texts go on naming them so. */
const SETTING = "formerNames";

/** A single sign stands in too many other words. */
const SHORTEST = 2;

/** Signs that no text contains, one for each character. */
const FIRST_SIGN = 0xe000;
const SIGN_COUNT = 6400;

type FormerNames = Readonly<Record<string, readonly string[]>>;

const formerNamesIn = ({ settings }: ScriptModel): FormerNames =>
  (settings?.[SETTING] as FormerNames | undefined) ?? {};

/** To be called before somebody gets another name: their pictures keep the face that belongs to them. */
export function rememberName(script: ScriptModel, character: CharacterModel): ScriptModel {
  const { id, name } = character;
  const names = formerNamesIn(script);
  const known = names[id] ?? [];
  if (!isNamed(character) || name.length < SHORTEST || known.includes(name)) return script;
  const changed = { ...names, [id]: [...known, name] };
  return script.copyWith({ settings: { ...script.settings, [SETTING]: changed } });
}

/** Gives a character another name, also as the speaker of their lines. */
export function renameCharacter(script: ScriptModel, id: string, name: string): ScriptModel {
  const character = script.characters.find((each) => each.id === id);
  if (!character || character.name === name) return script;
  return changePart(renameSpeaker(script, character, name), id, { name });
}

/**
 * Gives all speakers their present names. Lines written during a renaming still have one from the `earlier`
 * scripts.
 */
export function renameSpeakers(script: ScriptModel, ...earlier: ScriptModel[]): ScriptModel {
  const names = new Map(script.characters.map(({ id, name }) => [id, name]));
  return earlier
    .flatMap(({ characters }) => characters)
    .reduce((rest, former) => {
      const name = names.get(former.id) ?? former.name;
      return name === former.name ? rest : renameSpeaker(rest, former, name);
    }, script);
}

function renameSpeaker(
  script: ScriptModel,
  { id, name: former }: CharacterModel,
  name: string,
): ScriptModel {
  const isTheirsAlone =
    former !== "" && script.characters.every((each) => each.id === id || each.name !== former);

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

/** The text as it names people now. */
export const withCurrentNames = (text: string, script: ScriptModel): string =>
  replaceNames(text, script, ({ name }) => name);

/** The text with signs for its people: it stays the same when one of them gets another name. */
export const withoutNames = (text: string, script: ScriptModel): string =>
  replaceNames(text, script, signOf);

function replaceNames(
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
  // In two steps: a new name may hold a former one.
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
