import type { CharacterModel } from "../../api/scripts/CharacterModel";
import type { DialogueModel } from "../../api/scripts/DialogueModel";
import type { EpisodeModel } from "../../api/scripts/EpisodeModel";
import type { ProjectWords } from "../../api/scripts/projectRecords";
import { type SavedScript, withoutHidden } from "../../api/scripts/projects";
import type { SceneModel } from "../../api/scripts/SceneModel";
import type { ScriptLinks } from "../../api/scripts/ScriptLinks";
import type { ScriptModel } from "../../api/scripts/ScriptModel";
import type { ShotModel } from "../../api/scripts/ShotModel";
import { allParts, type ScriptPart } from "../changePart";
import { isSame } from "../merge";

/**
 * What is `there` on a server without revisions: under the phone's ids, with what only the phone knows of
 * it, and without what was removed here. The phone counts the revisions in the server's place.
 */
export async function readRecords(
  there: ScriptModel,
  script: ScriptModel,
  known: SavedScript,
  links: ScriptLinks,
): Promise<SavedScript> {
  await adopt(there, script, known.script, links);
  const merged = withKnown(withOwnIds(withoutHidden(there, links), links), known.script);
  const isKnown = known.revision > 0 && isSame(merged.toMap(), known.script.toMap());
  return isKnown ? known : { script: merged, revision: known.revision + 1 };
}

/** A project has a title and a genre before its script has. */
export const wordsOf = ({ title, description, genre }: ProjectWords): ProjectWords => ({
  title: title || "未命名剧本",
  description,
  genre: genre || "剧情",
});

export const withId = <Part extends ScriptPart>(parts: readonly Part[], id: string) =>
  parts.find((part) => part.id === id);

export const withSpeakers = (scene: SceneModel, idOf: (id: string) => string): SceneModel =>
  scene.copyWith({
    dialogues: scene.dialogues.map((line) =>
      line.copyWith({ characterId: idOf(line.characterId) }),
    ),
  });

/**
 * Links parts to records whose ids never reached the phone: the answer was lost, or the assistant has
 * saved what it wrote.
 */
async function adopt(
  there: ScriptModel,
  script: ScriptModel,
  known: ScriptModel,
  links: ScriptLinks,
): Promise<void> {
  const present = new Set(allParts(there).map(({ id }) => id));
  const taken = new Set([script, known].flatMap(allParts).map(({ id }) => links.serverIdOf(id)));

  async function pair<Part extends CharacterModel | EpisodeModel | SceneModel>(
    parts: readonly Part[],
    records: readonly Part[],
    marks: readonly (keyof Part)[],
  ): Promise<void> {
    for (const part of parts.filter(({ id }) => !present.has(links.serverIdOf(id)))) {
      const twin = records
        .filter(({ id }) => !taken.has(id) && !links.isHidden(id))
        .find((record) => marks.every((mark) => record[mark] === part[mark]));
      if (!twin) continue;
      taken.add(twin.id);
      await links.link(part.id, twin.id);
    }
  }

  await pair(script.characters, there.characters, ["name", "description"]);
  await pair(script.episodes, there.episodes, ["episodeNumber", "title", "description"]);
  for (const { id, scenes } of script.episodes) {
    const records = withId(there.episodes, links.serverIdOf(id))?.scenes ?? [];
    await pair(scenes, records, ["sceneNumber", "location", "description"]);
  }
}

function withOwnIds(there: ScriptModel, { scriptId, ownIds }: ScriptLinks): ScriptModel {
  const idOf = (id: string) => ownIds.get(id) ?? id;
  const own = <Part extends ScriptPart>(part: Part) =>
    part.copyWith({ id: idOf(part.id) } as Partial<Part>);
  return there.copyWith({
    id: scriptId,
    characters: there.characters.map(own),
    episodes: there.episodes.map((episode) =>
      own(episode).copyWith({
        scenes: episode.scenes.map((scene) => withSpeakers(own(scene), idOf)),
      }),
    ),
  });
}

/** The server's word counts for what a call can change there. All else is as the phone has `known` it. */
function withKnown(there: ScriptModel, known: ScriptModel): ScriptModel {
  const sent = wordsOf(known);
  const word = (name: keyof ProjectWords) => (there[name] === sent[name] ? known : there)[name];
  return there.copyWith({
    title: word("title"),
    genre: word("genre"),
    status: known.status === "draft" ? there.status : known.status,
    settings: known.settings ?? there.settings,
    coverImageUrl: there.coverImageUrl ?? known.coverImageUrl,
    characters: [
      ...known.characters.filter(({ id }) => withId(there.characters, id)),
      ...there.characters.filter(({ id }) => !withId(known.characters, id)),
    ],
    episodes: there.episodes
      .map((episode) => episodeWith(episode, withId(known.episodes, episode.id) ?? episode))
      .toSorted((one, other) => one.episodeNumber - other.episodeNumber),
  });
}

function episodeWith(there: EpisodeModel, known: EpisodeModel): EpisodeModel {
  const isOtherFilm = there.finalVideoUrl && there.finalVideoUrl !== known.finalVideoUrl;
  const { finalVideoUrl, finalVideoClips } = isOtherFilm ? there : known;
  return known.copyWith({
    title: there.title,
    description: there.description,
    finalVideoUrl,
    finalVideoClips,
    thumbnailUrl: there.thumbnailUrl ?? known.thumbnailUrl,
    scenes: there.scenes
      .map((scene) => sceneWith(scene, withId(known.scenes, scene.id) ?? scene))
      .toSorted((one, other) => one.sceneNumber - other.sceneNumber),
  });
}

function sceneWith(there: SceneModel, known: SceneModel): SceneModel {
  return there.copyWith({
    sceneNumber: known.sceneNumber,
    dialogues: linesWith(there.dialogues, known.dialogues),
    shots: there.shots.map((shot) =>
      shotWith(shot, known.shots.find(({ shotNumber }) => shotNumber === shot.shotNumber) ?? shot),
    ),
  });
}

/** A server needn't keep the ids of lines: then they are known by their place. */
function linesWith(there: readonly DialogueModel[], known: readonly DialogueModel[]) {
  if (there.some(({ id }) => withId(known, id))) return there;
  return there.map((line, index) => line.copyWith({ id: known[index]?.id ?? line.id }));
}

/** What the phone knows about pictures and a video holds as long as they are the same. */
function shotWith(there: ShotModel, known: ShotModel): ShotModel {
  const pictures = isSame(there.generatedImages, known.generatedImages) ? known : there;
  const video = there.generatedVideoUrl === known.generatedVideoUrl ? known : there;
  return there.copyWith({
    imageRatio: pictures.imageRatio,
    videoImageUrl: video.videoImageUrl,
    videoRatio: video.videoRatio,
  });
}
