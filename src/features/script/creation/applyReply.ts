/*
 * Merges what the assistant has answered into the script that the person already has. An outline
 * replaces the cast and the episodes, a scene answer replaces the scenes of one episode, and an
 * edit is matched part by part with the script that was sent. Empty fields in an outline or an
 * edit mean "not mentioned" and leave the former value. Ids are the thread through all of this:
 * known parts keep theirs, while parts that match nothing get new ones.
 */
import type { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import type { SceneModel } from "../../../api/scripts/SceneModel";
import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import { now } from "../../../kernel/clock";
import { changePart, type ScriptPart, withNewId } from "../../../scripts/changePart";
import { rememberName } from "../../../scripts/castNames";
import { isSame } from "../../../scripts/merge";
import { asFormerLines, formerScenesOf } from "../../../scripts/recognise";

/**
 * Starts from `script`, so its id and whatever isn't listed here stay. The lists are taken whole:
 * if the outline names two characters, a third one of the script is gone, but an outline without
 * characters leaves the cast alone.
 */
export function applyOutline(script: ScriptModel, outline: ScriptModel): ScriptModel {
  const today = new Date(now());
  const characters = outline.characters.map(withId);
  const episodes = outline.episodes.map((episode) =>
    withId(episode).copyWith({ createdAt: today, updatedAt: today }),
  );
  return script.copyWith({
    title: outline.title || script.title || "未命名剧本",
    description: outline.description || script.description,
    genre: outline.genre || script.genre,
    characters: characters.length > 0 ? characters : script.characters,
    episodes: episodes.length > 0 ? episodes : script.episodes,
    updatedAt: today,
  });
}

/**
 * Applies the outline first, so that fields it leaves empty take the script's values and count as
 * the same.
 */
export const tellsTheSame = (outline: ScriptModel, script: ScriptModel): boolean =>
  isSame(storyOf(applyOutline(script, outline)), storyOf(script));

/**
 * Leaves out ids, dates and scenes: `applyOutline` may make new ids and dates, and an outline may
 * come without the scenes that were written since.
 */
const storyOf = ({ title, description, genre, characters, episodes }: ScriptModel) => [
  [title, description, genre],
  characters.map((character) => [character.name, character.role, character.description]),
  episodes.map((episode) => [episode.title, episode.description]),
];

/**
 * Keeps the genre. Comparing a script with this copy tells what a new outline would cost.
 */
export const withoutStory = (script: ScriptModel): ScriptModel =>
  script.copyWith({ title: "", description: "", characters: [], episodes: [] });

export function applyScenes(
  script: ScriptModel,
  { id, episodeNumber }: EpisodeModel,
  answer: EpisodeModel,
): ScriptModel {
  // An answer without a number, that is 0, is accepted. If episode 2 was asked for, 1 is refused
  // and 0 or 2 passes.
  const isOther = answer.episodeNumber > 0 && answer.episodeNumber !== episodeNumber;
  // Throws before anything is changed, so an answer without scenes can't empty an episode that has
  // some.
  if (isOther || answer.scenes.length === 0) throw new Error("未收到这一集的场景，请重试");
  return changePart(script, id, { scenes: numbered(answer.scenes) });
}

/**
 * Works in steps that build on each other: first the known characters, then newcomers, texts and
 * episodes, then the renamings. `sent` is the script that the assistant saw, and stays at hand to
 * tell which names have changed.
 */
export function applyChanges(sent: ScriptModel, answer: ScriptModel): ScriptModel {
  const cast = answer.characters.reduce((whole, character) => {
    const former = sent.characters.find(({ id }) => id === character.id);
    return former
      ? changePart(whole, former.id, filled(character, ["name", "role", "description", "tags"]))
      : whole;
  }, sent);
  const newcomers = answer.characters
    .filter(({ id }) => !sent.characters.some((character) => character.id === id))
    // New ids, since those that the assistant has made up may exist in another script.
    .map(withNewId);
  // Newcomers go to the end, and characters that the answer leaves out stay in the cast.
  const changed = cast.copyWith({
    ...filled(answer, ["title", "description", "genre"]),
    characters: [...cast.characters, ...newcomers],
    episodes: answer.episodes.reduce(applyEpisode, cast.episodes),
    updatedAt: new Date(now()),
  });
  const named = answer.characters.length > 0 ? changed : withCast(sent, changed);
  // Runs last, since `withCast` may have renamed somebody too. It hands over the character as it
  // was in `sent`, with the former name.
  return sent.characters.reduce((script, character) => {
    const isRenamed = script.characters.some(
      ({ id, name }) => id === character.id && name !== character.name,
    );
    return isRenamed ? rememberName(script, character) : script;
  }, named);
}

/**
 * If the answer lists no characters, finds out who was renamed: somebody with at least two lines, all of
 * which now have the same new speaker.
 */
function withCast(sent: ScriptModel, changed: ScriptModel): ScriptModel {
  const formerLines = new Map(linesOf(sent).map((line) => [line.id, line]));
  // A new speaker who is already in the cast has merely taken over the lines. This also covers an
  // unchanged name, which is in the set itself.
  const taken = new Set(changed.characters.map(({ name }) => name));
  return sent.characters.reduce((script, { id, name }) => {
    const lines = linesOf(changed).filter(
      (line) => formerLines.get(line.id)?.characterName === name,
    );
    // The set leaves each speaker once. If two lines of 林小夏 are now both spoken by 苏晴, `newName`
    // is 苏晴 and `others` is empty, so it is a renaming. If one line still has 林小夏, `others` isn't
    // empty and nothing is renamed.
    const [newName = "", ...others] = new Set(lines.map(({ characterName }) => characterName));
    const isRenamed = lines.length > 1 && others.length === 0 && !taken.has(newName);
    return isRenamed
      ? renameInRest(changePart(script, id, { name: newName }), name, newName)
      : script;
  }, changed);
}

/**
 * The speakers need no change, since the new name was read from them. A stage direction may have
 * been carried over from the former scene and still have the old name.
 */
const renameInRest = (script: ScriptModel, name: string, newName: string): ScriptModel =>
  script.copyWith({
    description: script.description.replaceAll(name, newName),
    characters: script.characters.map((each) =>
      each.copyWith({ description: each.description.replaceAll(name, newName) }),
    ),
    episodes: script.episodes.map((episode) =>
      episode.copyWith({
        scenes: episode.scenes.map((scene) =>
          scene.copyWith({ stageDirection: scene.stageDirection.replaceAll(name, newName) }),
        ),
      }),
    ),
  });

const linesOf = ({ episodes }: ScriptModel) =>
  episodes.flatMap(({ scenes }) => scenes.flatMap(({ dialogues }) => dialogues));

/**
 * A step of the `reduce` in `applyChanges`. The answer's scenes replace the former list as a
 * whole, so a scene that it leaves out is gone.
 */
function applyEpisode(
  episodes: readonly EpisodeModel[],
  answer: EpisodeModel,
): readonly EpisodeModel[] {
  const updatedAt = new Date(now());
  // The id goes first; the number serves for answers whose id is missing or unknown.
  const former =
    episodes.find(({ id }) => id === answer.id) ??
    episodes.find(({ episodeNumber }) => episodeNumber === answer.episodeNumber);
  const scenes = numbered(withFormer(answer.scenes, former?.scenes ?? []));
  if (!former) {
    // Without a number, the episode follows the last one: 3 after episode 2, or 1 if there are
    // none.
    const episodeNumber = answer.episodeNumber || (episodes.at(-1)?.episodeNumber ?? 0) + 1;
    return [...episodes, withNewId(answer).copyWith({ episodeNumber, scenes, updatedAt })];
  }
  const changes = { ...filled(answer, ["title", "description"]), scenes, updatedAt };
  // Compares objects, so the other episodes are passed on as they are.
  return episodes.map((episode) => (episode === former ? episode.copyWith(changes) : episode));
}

/** An answer's scenes may lack their ids and shots. */
function withFormer(scenes: readonly SceneModel[], formerScenes: readonly SceneModel[]) {
  // `formers[index]` belongs to `scenes[index]`, and is empty for a scene that is new.
  const formers = formerScenesOf(scenes, formerScenes);
  return scenes.map((scene, index) => {
    const former = formers[index];
    if (!former) return withNewId(scene);
    // Takes the direction from the answer if it differs from the description there, otherwise from
    // the former scene if it differs there, and else from the answer after all.
    return scene.copyWith({
      id: former.id,
      stageDirection: ([scene, former].find(isDirected) ?? scene).stageDirection,
      dialogues: asFormerLines(scene.dialogues, former.dialogues),
      shots: former.shots,
    });
  });
}

/** Some answers have only an "action", which `SceneModel` reads as both the direction and the description. */
const isDirected = ({ stageDirection, description }: SceneModel) => stageDirection !== description;

/**
 * Numbers follow the position from 1, whatever the answer says. Scenes that already have the right
 * number aren't copied.
 */
const numbered = (scenes: readonly SceneModel[]): readonly SceneModel[] =>
  scenes.map((scene, index) =>
    scene.sceneNumber === index + 1 ? scene : scene.copyWith({ sceneNumber: index + 1 }),
  );

/**
 * `Object.keys` lists the positions of a string or an array, so one test finds "", [] and missing
 * values alike: a title "" is dropped, tags ["a"] are kept. A number has no keys and would be
 * dropped as well, so this suits texts and lists.
 */
function filled<Part extends object>(answer: Part, fields: (keyof Part)[]) {
  const given = fields.filter((field) => Object.keys(answer[field] ?? "").length > 0);
  return Object.fromEntries(given.map((field) => [field, answer[field]])) as Partial<Part>;
}

export const withId = <Part extends ScriptPart>(part: Part): Part =>
  part.id ? part : withNewId(part);
