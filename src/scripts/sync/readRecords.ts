/*
 * Brings the server's script and the phone's copy together into one script with the phone's ids.
 * `readRecords` runs the path: `adopt` first links server records to parts the phone made itself,
 * then `withOwnIds` translates the ids, and `withKnown` merges field by field. The merge helpers
 * get up to three versions of a part: the server's (`there`), the last known one (`known`) and the
 * phone's current one (`held`). Links have to exist before ids are translated, because all later
 * matching is by the phone's ids.
 */
import { type CharacterModel, isNamed } from "../../api/scripts/CharacterModel";
import type { EpisodeModel } from "../../api/scripts/EpisodeModel";
import type { ProjectWords } from "../../api/scripts/projectRecords";
import { type SavedScript, withoutHidden } from "../../api/scripts/projects";
import type { SceneModel } from "../../api/scripts/SceneModel";
import type { ScriptLinks } from "../../api/scripts/ScriptLinks";
import type { ScriptModel } from "../../api/scripts/ScriptModel";
import type { ShotModel } from "../../api/scripts/ShotModel";
import { renameSpeakers } from "../castNames";
import { allParts, findPart, idsIn, type ScriptPart } from "../changePart";
import { isSame } from "../merge";
import { inOrder } from "../mergeScripts";
import { asFormerLines } from "../recognise";

/** `there` is the server's script. */
export async function readRecords(
  there: ScriptModel,
  script: ScriptModel,
  known: SavedScript,
  links: ScriptLinks,
): Promise<SavedScript> {
  // Has to finish first: a record that is linked only after `withOwnIds` would keep the server's
  // id and look like a part the phone has never seen.
  await adopt(there, script, known.script, links);
  const records = withOwnIds(withoutHidden(there, links), links);
  // Gives the lines the phone's names of their speakers, since some servers can't rename a character.
  const merged = renameSpeakers(withKnown(records, known.script, script), records);
  // An equal result returns `known` itself, so its revision stands still. A change at revision 3
  // gives 4, and a copy at revision 0 becomes 1 even if nothing differs.
  const isKnown = known.revision > 0 && isSame(merged.toMap(), known.script.toMap());
  return isKnown ? known : { script: merged, revision: known.revision + 1 };
}

/**
 * Fills in the words that may not be empty. `withKnown` compares with this form, so a title left
 * empty here isn't replaced by "未命名剧本" when the server returns that.
 */
export const wordsOf = ({ title, description, genre }: ProjectWords): ProjectWords => ({
  title: title || "未命名剧本",
  description,
  genre: genre || "剧情",
});

export const withId = <Part extends ScriptPart>(parts: readonly Part[], id: string) =>
  parts.find((part) => part.id === id);

/**
 * `idOf` also gets the empty id of a line without a speaker, so it must return ids that it doesn't
 * know unchanged.
 */
export const withSpeakers = (scene: SceneModel, idOf: (id: string) => string): SceneModel =>
  scene.copyWith({
    dialogues: scene.dialogues.map((line) =>
      line.copyWith({ characterId: idOf(line.characterId) }),
    ),
  });

type RecordPart = CharacterModel | EpisodeModel | SceneModel;

/**
 * Describes a record without its own id, such as "scene e1 3 码头". The text must match exactly, so
 * `episodeId` has to be the server's id, as `adopt` passes it.
 */
export function markOf(part: RecordPart, episodeId?: string): string {
  if ("sceneNumber" in part) return `scene ${episodeId} ${part.sceneNumber} ${part.location}`;
  if ("episodeNumber" in part) return `episode ${part.episodeNumber} ${part.title}`;
  return `character ${part.name}`;
}

/**
 * Two empty descriptions don't count as the same, or two blank scenes from different devices would
 * become one.
 */
const haveSameDescription = (one: RecordPart, other: RecordPart): boolean =>
  one.description !== "" && one.description === other.description;

/** Links the phone's parts to records whose ids the phone never received. */
export async function adopt(
  there: ScriptModel,
  script: ScriptModel,
  known: ScriptModel,
  links: ScriptLinks,
): Promise<void> {
  const present = idsIn(there);
  // Includes the parts of `known`, so the record of a part that was removed on the phone isn't
  // given to a new one.
  const taken = new Set([script, known].flatMap(allParts).map(({ id }) => links.serverIdOf(id)));
  const isFree = ({ id }: RecordPart) => !taken.has(id) && !links.isHidden(id);

  // Marks the record as taken before waiting for the link, so no later part can claim it too.
  async function take(id: string, record: RecordPart | undefined): Promise<void> {
    if (!record) return;
    taken.add(record.id);
    await links.link(id, record.id);
  }

  /** If the server's answer to a creation was lost, finds the new record by its text from `markOf`. */
  async function findAwaited(records: readonly RecordPart[], episodeId?: string): Promise<void> {
    for (const [id, mark] of links.awaited) {
      const isMeant = (record: RecordPart) =>
        markOf(record, episodeId) === mark && isFree(record) && !links.ownIds.has(record.id);
      await take(id, records.find(isMeant));
    }
  }

  async function pair<Part extends RecordPart>(
    parts: readonly Part[],
    records: readonly Part[],
    fixed: keyof Part,
  ): Promise<void> {
    // A name is enough for characters. Episodes and scenes need the same number and the same
    // description, since two devices may both add a scene 3.
    const areTwins = (part: Part, record: Part) =>
      part[fixed] === record[fixed] && (fixed === "name" || haveSameDescription(part, record));
    // Only parts that are neither on the server nor in the last known script can lack a link.
    const isNew = ({ id }: Part) => !present.has(links.serverIdOf(id)) && !findPart(known, id);
    for (const part of parts.filter(isNew)) {
      // Filters anew for each part, because `take` has changed what is free. Of two parts with one
      // name, the second gets another record or none.
      const twin = records.filter(isFree).find((record) => areTwins(part, record));
      await take(part.id, twin);
    }
  }

  // Awaited records go first, as their marks are more exact than the comparison in `pair`.
  // Episodes come before scenes, whose records are found through the link of their episode.
  await findAwaited([...there.characters, ...there.episodes]);
  for (const { id, scenes } of there.episodes) await findAwaited(scenes, id);
  await pair(script.characters, there.characters, "name");
  await pair(script.episodes, there.episodes, "episodeNumber");
  for (const { id, scenes } of script.episodes) {
    const records = withId(there.episodes, links.serverIdOf(id))?.scenes ?? [];
    await pair(scenes, records, "sceneNumber");
  }
}

/**
 * Ids without a link stay the server's. The speakers of lines are translated along with the
 * characters, or the lines would point to nobody.
 */
export function withOwnIds(there: ScriptModel, { scriptId, ownIds }: ScriptLinks): ScriptModel {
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

function withKnown(there: ScriptModel, known: ScriptModel, held: ScriptModel): ScriptModel {
  const sent = wordsOf(known);
  // A word that equals what the phone would send is no news, so the phone's own form stays. Any
  // other word was changed on the server and wins.
  const word = (name: keyof ProjectWords) => (there[name] === sent[name] ? known : there)[name];
  // With an empty genre in `known`, `word` would turn the server's "剧情" into "", so a copy that is
  // new here takes the genre as it is.
  const isNewHere = known.createdAt.getTime() === 0;
  return there.copyWith({
    title: word("title"),
    // The server stores "剧情" for a script without a genre.
    genre: isNewHere ? there.genre : word("genre"),
    status: known.status === "draft" ? there.status : known.status,
    settings: known.settings ?? there.settings,
    dialogHistory: [
      // Nobody deletes messages, so the server has lost those that are missing.
      ...known.dialogHistory.filter(({ id }) => !withId(there.dialogHistory, id)),
      ...there.dialogHistory,
    ].toSorted((one, other) => one.timestamp.getTime() - other.timestamp.getTime()),
    coverImageUrl: there.coverImageUrl ?? known.coverImageUrl,
    characters: [
      // A character without a name may not have been sent yet.
      ...known.characters.filter((each) => !isNamed(each) || withId(there.characters, each.id)),
      // The phone's version of a character is the newer one, since some servers can't change theirs.
      ...there.characters
        .filter(({ id }) => !withId(known.characters, id))
        .map((each) => withId(held.characters, each.id) ?? each),
    ],
    episodes: inOrder(
      there.episodes.map((episode) =>
        episodeWith(episode, withId(known.episodes, episode.id), withId(held.episodes, episode.id)),
      ),
      "episodeNumber",
    ),
  });
}

/**
 * Returns the phone's version of a part if it has the same film, pictures or clip as the server's. Only the
 * phone knows details such as the ratio of the pictures.
 */
const withSame = <Part>(field: keyof Part, there: Part, ...others: (Part | undefined)[]): Part =>
  others.find((other) => other && isSame(other[field], there[field])) ?? there;

function episodeWith(there: EpisodeModel, known = there, held?: EpisodeModel): EpisodeModel {
  // Without a film on the server, the known one stays. With one, a phone version with the same
  // address supplies the clips as well.
  const film = there.finalVideoUrl ? withSame("finalVideoUrl", there, known, held) : known;
  const scenes = there.scenes.map((scene) =>
    sceneWith(scene, withId(known.scenes, scene.id), withId(held?.scenes ?? [], scene.id)),
  );
  // Starts from `known`, so fields that aren't listed, such as the episode's number, stay the
  // phone's. `sceneWith` does the reverse and starts from the server's scene.
  return known.copyWith({
    title: there.title,
    description: there.description,
    finalVideoUrl: film.finalVideoUrl,
    finalVideoClips: film.finalVideoClips,
    thumbnailUrl: there.thumbnailUrl ?? known.thumbnailUrl,
    scenes: inOrder(scenes, "sceneNumber"),
  });
}

function sceneWith(there: SceneModel, known?: SceneModel, held?: SceneModel): SceneModel {
  // A scene that `known` lacks may still be in the current script, for instance when `adopt` has
  // just linked it.
  const former = known ?? held ?? there;
  return there.copyWith({
    sceneNumber: former.sceneNumber,
    dialogues: asFormerLines(there.dialogues, former.dialogues),
    shots: there.shots.map((shot) => shotWith(shot, known ?? there, held)),
  });
}

/**
 * Shots are matched by number within their scene. If the server has picture "b", the known shot
 * "a" and the held one "b", the ratio comes from the held one.
 */
function shotWith(there: ShotModel, ...scenes: (SceneModel | undefined)[]): ShotModel {
  const shots = scenes.map((scene) =>
    scene?.shots.find(({ shotNumber }) => shotNumber === there.shotNumber),
  );
  const { imageRatio } = withSame("generatedImages", there, ...shots);
  const { videoImageUrl, videoRatio } = withSame("generatedVideoUrl", there, ...shots);
  return there.copyWith({ imageRatio, videoImageUrl, videoRatio });
}
