import type { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import type { SceneModel } from "../../../api/scripts/SceneModel";
import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import { changePart, type ScriptPart, withNewId } from "../../../scripts/changePart";

/** A new outline takes the place of the former one, but leaves what it says nothing about. */
export function applyOutline(script: ScriptModel, outline: ScriptModel): ScriptModel {
  const now = new Date();
  const characters = outline.characters.map(withId);
  const episodes = outline.episodes.map((episode) =>
    withId(episode).copyWith({ createdAt: now, updatedAt: now }),
  );
  return script.copyWith({
    title: outline.title || script.title || "未命名剧本",
    description: outline.description || script.description,
    genre: outline.genre || script.genre,
    characters: characters.length > 0 ? characters : script.characters,
    episodes: episodes.length > 0 ? episodes : script.episodes,
    updatedAt: now,
  });
}

/**
 * Gives the episode its new scenes, in place of those that it had when it was `asked` for. Throws when
 * the answer is about another one.
 */
export function applyScenes(
  script: ScriptModel,
  asked: EpisodeModel,
  answer: EpisodeModel,
): ScriptModel {
  const { id, episodeNumber } = asked;
  const isOther = answer.episodeNumber > 0 && answer.episodeNumber !== episodeNumber;
  if (isOther || answer.scenes.length === 0) throw new Error("未收到这一集的场景，请重试");
  const current = script.episodes.find((episode) => episode.id === id);
  const scenes = [...answer.scenes.map(withId), ...addedSince(asked.scenes, current?.scenes ?? [])];
  return changePart(script, id, { scenes: numbered(scenes) });
}

/**
 * Takes over what the assistant changed in the script that it was sent, and leaves all else as it is:
 * the person may have written on meanwhile.
 */
export function applyChanges(
  script: ScriptModel,
  sent: ScriptModel,
  answer: ScriptModel,
): ScriptModel {
  const updatedAt = new Date();
  const cast = answer.characters.reduce((whole, character) => {
    const former = sent.characters.find(({ id }) => id === character.id);
    return former
      ? changePart(whole, former.id, news(former, character, ["name", "role", "description"]))
      : whole;
  }, script);
  const episodes = answer.episodes.reduce(
    (all, episode) => applyEpisode(all, sent, episode),
    cast.episodes,
  );
  const newcomers = answer.characters
    .filter(({ id }) => !sent.characters.some((character) => character.id === id))
    // An id that the assistant made up could be that of somebody else's scene or character.
    .map(withNewId);
  return cast.copyWith({
    ...news(sent, answer, ["title", "description", "genre"]),
    characters: [...cast.characters, ...newcomers],
    episodes,
    updatedAt,
  });
}

function applyEpisode(
  episodes: readonly EpisodeModel[],
  sent: ScriptModel,
  answer: EpisodeModel,
): readonly EpisodeModel[] {
  const updatedAt = new Date();
  const former =
    sent.episodes.find(({ id }) => id === answer.id) ??
    sent.episodes.find(({ episodeNumber }) => episodeNumber === answer.episodeNumber);
  if (!former) {
    const scenes = answer.scenes.map(withNewId);
    return [...episodes, answer.copyWith({ id: crypto.randomUUID(), scenes, updatedAt })];
  }
  return episodes.map((episode) =>
    episode.id === former.id
      ? episode.copyWith({
          ...news(former, answer, ["title", "description"]),
          scenes: mergeScenes(episode.scenes, former.scenes, answer.scenes),
          updatedAt,
        })
      : episode,
  );
}

function mergeScenes(
  current: readonly SceneModel[],
  sent: readonly SceneModel[],
  answer: readonly SceneModel[],
): readonly SceneModel[] {
  const merged = answer.flatMap((scene) => {
    const former = sent.find(({ id }) => id === scene.id);
    if (!former) return withNewId(scene);
    const present = current.find(({ id }) => id === scene.id);
    if (wordsOf(former) === wordsOf(scene)) return present ?? [];
    return scene.copyWith({ shots: present?.shots ?? former.shots });
  });
  return numbered([...merged, ...addedSince(sent, current)]);
}

const addedSince = (former: readonly SceneModel[], current: readonly SceneModel[]) =>
  current.filter(({ id }) => !former.some((scene) => scene.id === id));

const numbered = (scenes: readonly SceneModel[]): readonly SceneModel[] =>
  scenes.map((scene, index) =>
    scene.sceneNumber === index + 1 ? scene : scene.copyWith({ sceneNumber: index + 1 }),
  );

/** Those of the fields that the answer fills with something else than was sent. */
function news<Part extends object>(sent: Part, answer: Part, fields: (keyof Part)[]) {
  const changed = fields.filter((field) => answer[field] && answer[field] !== sent[field]);
  return Object.fromEntries(changed.map((field) => [field, answer[field]])) as Partial<Part>;
}

const wordsOf = ({ location, timeOfDay, description, stageDirection, dialogues }: SceneModel) =>
  JSON.stringify([
    location,
    timeOfDay,
    description,
    stageDirection,
    dialogues.map(({ characterName, content, emotion, action }) => [
      characterName,
      content,
      emotion,
      action,
    ]),
  ]);

const withId = <Part extends ScriptPart>(part: Part): Part => (part.id ? part : withNewId(part));
