import { ChatMessageModel } from "../api/scripts/ChatMessageModel";
import { EpisodeModel } from "../api/scripts/EpisodeModel";
import { ScriptModel } from "../api/scripts/ScriptModel";
import { readList, RecordReader } from "../kernel/RecordReader";

/** An episode, or the chat: the script is kept in these, and each change is in one of them. */
type Part = EpisodeModel | ScriptModel["dialogHistory"];

/** A script with names in the places of its parts. */
export interface Outline {
  readonly episodes: readonly string[];
  readonly dialogHistory: string;
}

const names = new WeakMap<Part, string>();

/**
 * Gives the name under which a part is kept. A part never changes, since an edit makes a new one with a new
 * name. So each is written only once.
 */
export function nameOf(part: Part): string {
  const name = names.get(part) ?? crypto.randomUUID();
  names.set(part, name);
  return name;
}

export const partsOf = ({ episodes, dialogHistory }: ScriptModel): Part[] => [
  ...episodes,
  dialogHistory,
];

export const namesIn = ({ episodes, dialogHistory }: Outline): string[] => [
  ...episodes,
  dialogHistory,
];

export const writePart = (part: Part): object =>
  part instanceof EpisodeModel ? part.toMap() : part.map((message) => message.toMap());

export const outlineOf = (script: ScriptModel): Outline => ({
  ...script.copyWith({ episodes: [], dialogHistory: [] }).toMap(),
  episodes: script.episodes.map(nameOf),
  dialogHistory: nameOf(script.dialogHistory),
});

const readEpisode = (stored: unknown) => EpisodeModel.fromMap(new RecordReader(stored));
const readChat = (stored: unknown) => readList(stored, ChatMessageModel.fromMap);

/** `storedUnder` gives what `writePart` made. Scripts that are read by one reader share their parts. */
export function outlineReader(storedUnder: (name: string) => unknown) {
  const parts = new Map<string, Part>();

  function partAt<Kind extends Part>(name: string, read: (stored: unknown) => Kind): Kind {
    const part = parts.get(name) ?? read(storedUnder(name));
    parts.set(name, part);
    names.set(part, name);
    return part as Kind;
  }

  return (outline: Outline): ScriptModel =>
    ScriptModel.fromMap(new RecordReader({ ...outline, episodes: [] })).copyWith({
      episodes: outline.episodes.map((name) => partAt(name, readEpisode)),
      dialogHistory: partAt(outline.dialogHistory, readChat),
    });
}
