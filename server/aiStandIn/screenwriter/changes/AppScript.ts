/*
 * Reads the script and chat sent with a request, looks things up in them and returns changed
 * copies. `readScript` comes first, because it makes sure of the `characters`, `episodes`,
 * `scenes` and `dialogues` arrays that the other functions walk without checking. The `with…`
 * functions leave their input as it is and build new objects along the changed path. So the old
 * and the new script can be compared with `isSame`.
 */
import { Refusal } from "../../../Refusal";
import { NUMBER, readNumber } from "../../../readNumber";

/** In characters. */
const LONGEST_REWRITE = 4 * 1024 * 1024;

export interface AppScript {
  readonly title?: string;
  readonly description?: string;
  readonly genre?: string;
  readonly characters: readonly AppCharacter[];
  readonly episodes: readonly AppEpisode[];
  /** Episode numbers from the chat. */
  readonly latest?: readonly number[];
}

export interface AppCharacter {
  readonly id?: string;
  readonly name?: string;
  readonly role?: string;
  readonly description?: string;
  readonly tags?: readonly string[];
}

export interface AppEpisode {
  readonly id?: string;
  readonly episodeNumber?: number;
  readonly title?: string;
  readonly description?: string;
  readonly scenes: readonly AppScene[];
}

export interface AppScene {
  readonly id?: string;
  readonly sceneNumber?: number;
  readonly location?: string;
  readonly timeOfDay?: string;
  readonly description?: string;
  readonly stageDirection?: string;
  readonly dialogues: readonly AppLine[];
}

export interface AppLine {
  readonly id?: string;
  readonly characterName?: string;
  readonly content?: string;
  readonly emotion?: string;
  readonly action?: string;
}

/**
 * Accepts any value: a missing or malformed list becomes an empty one, and list entries that
 * aren't objects are dropped. Text fields are only cast, so a wrong type in `title` or `content`
 * passes through. `shots` is set to `undefined` so that it overrides the spread value and vanishes
 * in JSON.
 */
export function readScript(sent: unknown): AppScript {
  const [{ title, description, genre, characters, episodes, dialogHistory } = {}] = recordsIn([
    sent,
  ]);
  return {
    ...({ title, description, genre } as Partial<AppScript>),
    latest: latestIn(recordsIn(dialogHistory)),
    characters: recordsIn(characters),
    episodes: recordsIn(episodes).map((episode) => ({
      ...episode,
      scenes: recordsIn(episode.scenes).map((scene) => ({
        ...scene,
        shots: undefined,
        dialogues: recordsIn(scene.dialogues),
      })),
    })),
  };
}

const NAMED_EPISODE = new RegExp(`第\\s*(${NUMBER})\\s*[集话]`);

/**
 * Walks back from the newest message. Reports of finished episodes are collected until a user
 * message ends the run; without reports, the newest user message that names an episode decides.
 * Reports for episodes 2 and 3 after "写吧" give [3, 2], while a later "第2集……" gives [2].
 */
function latestIn(messages: readonly Record<string, unknown>[]): readonly number[] {
  const reported: number[] = [];
  for (const { isUser, content } of messages.toReversed()) {
    const text = String(content);
    const [, number] = ((isUser || text.endsWith("集生成完成")) && NAMED_EPISODE.exec(text)) || [];
    if (isUser && reported.length > 0) return reported;
    if (number && isUser) return [readNumber(number)];
    if (number) reported.push(readNumber(number));
  }
  return reported;
}

/**
 * Episodes without scenes don't count. If none of the `latest` numbers is written, the last
 * written episode stands in, and the result is empty only if nothing is written.
 */
export function latestWritten({ episodes, latest = [] }: AppScript): readonly AppEpisode[] {
  const written = episodes.filter(({ scenes }) => scenes.length > 0);
  const meant = written.filter(({ episodeNumber = 0 }) => latest.includes(episodeNumber));
  return meant.length > 0 ? meant : written.slice(-1);
}

const RECENT = 8;

/** The person's recent messages, without `said`. */
export function formerTalk(sent: unknown, said: string): string {
  // The limit of `RECENT` counts messages from both sides before the user's are picked, so fewer
  // than eight can remain.
  const [{ dialogHistory } = {}] = recordsIn([sent]);
  const messages = recordsIn(dialogHistory).filter(({ content }) => content !== said);
  return messages
    .slice(-RECENT)
    .flatMap(({ isUser, content }) => (isUser ? content : []))
    .join("\n");
}

/**
 * `typeof null` is "object" too, hence the second test, which drops `null`.
 */
function recordsIn(value: unknown): Record<string, unknown>[] {
  return Array.isArray(value) ? value.filter((item) => typeof item === "object" && item) : [];
}

/**
 * Counts from the highest number and not from the length: episodes 1, 2 and 5 give 6, and an empty
 * script gives 1.
 */
export const nextNumber = ({ episodes }: AppScript): number =>
  Math.max(0, ...episodes.map(({ episodeNumber = 0 }) => episodeNumber)) + 1;

export const unwritten = (
  place: string,
  { episodeNumber = 1 }: Pick<AppEpisode, "episodeNumber">,
): Refusal =>
  new Refusal(422, `${place}还没有场景，写出来才能改。可以先说：写第${episodeNumber}集`);

export function firstScene({ episodes }: AppScript): string {
  const written = episodes.find(({ scenes }) => scenes.length > 0);
  return `第${written?.episodeNumber ?? 1}集第1场`;
}

export const withEpisode = (
  script: AppScript,
  episode: AppEpisode,
  changes: Partial<AppEpisode>,
): AppScript => ({ ...script, episodes: withChanged(script.episodes, episode, changes) });

export function withEpisodes(
  script: AppScript,
  meant: readonly AppEpisode[],
  change: (episode: AppEpisode) => AppEpisode,
): AppScript {
  // Compares by identity, so `meant` has to hold the objects from `script.episodes` themselves. A
  // copy would be left unchanged.
  const isMeant = new Set(meant);
  const episodes = script.episodes.map((each) => (isMeant.has(each) ? change(each) : each));
  return { ...script, episodes };
}

export const withCharacter = (
  script: AppScript,
  character: AppCharacter,
  changes: Partial<AppCharacter>,
): AppScript => ({ ...script, characters: withChanged(script.characters, character, changes) });

/**
 * Finds the part by `id`, so unlike `withEpisodes` it also accepts an older copy of the part.
 */
const withChanged = <Part extends { readonly id?: string }>(
  parts: readonly Part[],
  { id }: Part,
  changes: Partial<Part>,
): readonly Part[] => parts.map((part) => (part.id === id ? { ...part, ...changes } : part));

const TEXTS =
  /^(title|description|name|role|location|timeOfDay|stageDirection|characterName|character_name|content|emotion|action)$/;

/**
 * The JSON round trip visits each nested field, so one call rewords a whole script or a single
 * line. Tags are handled at their array, because the strings inside it have indexes such as "0" as
 * field names, which `TEXTS` doesn't match. Fields outside `TEXTS`, such as `id` and `genre`, stay
 * as they are.
 */
export function reword<Part>(part: Part, change: (text: string, field: string) => string): Part {
  return JSON.parse(JSON.stringify(part), (field, value: unknown) => {
    if (field === "tags" && Array.isArray(value))
      return value.map((tag) => (typeof tag === "string" ? change(tag, field) : tag));
    return typeof value === "string" && TEXTS.test(field) ? change(value, field) : value;
  });
}

export function refuseTooLong(length: number): void {
  if (length > LONGEST_REWRITE) throw new Refusal(422, "这样改，剧本就太长了，所以没有改动");
}

/**
 * The order of keys matters, but a field set to `undefined` equals a missing one.
 */
export const isSame = (one: unknown, other: unknown): boolean =>
  JSON.stringify(one) === JSON.stringify(other);
