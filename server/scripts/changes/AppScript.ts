/*
 * Turns whatever the app sends into a script whose lists can be walked without further checks, and
 * finds or replaces one episode in it. readScript comes first, because the other functions rely on
 * the episodes being an array. Nothing is changed in place: withEpisode gives back a new script.
 */
import { NUMBER, readNumber } from "../story/numbers";

/** A script as the app keeps it, as far as it matters here. */
export interface AppScript {
  readonly title?: string;
  readonly description?: string;
  readonly genre?: string;
  readonly characters: readonly AppCharacter[];
  readonly episodes: readonly AppEpisode[];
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
  readonly dialogues?: readonly object[];
}

/**
 * Anything but an object reads as an empty script. Fields beside the lists pass through as sent,
 * so those the types don't name are kept too.
 */
export function readScript(sent: unknown): AppScript {
  const [script = {}] = recordsIn([sent]);
  return {
    ...script,
    characters: recordsIn(script.characters),
    episodes: recordsIn(script.episodes).map((episode) => ({
      ...episode,
      scenes: recordsIn(episode.scenes),
    })),
  };
}

function recordsIn(value: unknown): Record<string, unknown>[] {
  return Array.isArray(value) ? value.filter((item) => typeof item === "object" && item) : [];
}

export const EPISODE = new RegExp(`第\\s*(${NUMBER})\\s*[集话]`);
const FINALE = /大结局|结局|最后一集|全剧.{0,3}(结尾|最后)/;

export function episodeIn({ episodes }: AppScript, instructions: string): AppEpisode | undefined {
  const [, number] = EPISODE.exec(instructions) ?? [];
  // A number is matched with episodeNumber, not with the position in the list. If no episode has
  // it, the answer is undefined, even where the words also speak of the finale.
  if (number) return episodes.find(({ episodeNumber }) => episodeNumber === readNumber(number));
  return FINALE.test(instructions) ? episodes.at(-1) : undefined;
}

export function withEpisode(
  script: AppScript,
  { id }: AppEpisode,
  changes: Partial<AppEpisode>,
): AppScript {
  const episodes = script.episodes.map((episode) =>
    episode.id === id ? { ...episode, ...changes } : episode,
  );
  return { ...script, episodes };
}
