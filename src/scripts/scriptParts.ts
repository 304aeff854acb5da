import { ChatMessageModel } from "../api/scripts/ChatMessageModel";
import { EpisodeModel } from "../api/scripts/EpisodeModel";
import { ScriptModel } from "../api/scripts/ScriptModel";
import { readList, RecordReader } from "../kernel/RecordReader";

/** What a script is kept in: an episode each, and the chat. A change makes other ones of what it is in. */
export type ScriptPart = EpisodeModel | ScriptModel["dialogHistory"];

/** A script with names in the places of its parts. */
export interface Outline {
  readonly episodes: readonly string[];
  readonly dialogHistory: string;
}

const names = new WeakMap<ScriptPart, string>();

/** For good, since a part never changes: what lies under it needn't be written again. */
export function nameOf(part: ScriptPart): string {
  const name = names.get(part) ?? crypto.randomUUID();
  names.set(part, name);
  return name;
}

export const partsOf = ({ episodes, dialogHistory }: ScriptModel): ScriptPart[] => [
  ...episodes,
  dialogHistory,
];

export const namesIn = ({ episodes, dialogHistory }: Outline): string[] => [
  ...episodes,
  dialogHistory,
];

export const writePart = (part: ScriptPart): object =>
  part instanceof EpisodeModel ? part.toMap() : part.map((message) => message.toMap());

export const outlineOf = (script: ScriptModel): Outline => ({
  ...script.copyWith({ episodes: [], dialogHistory: [] }).toMap(),
  episodes: script.episodes.map(nameOf),
  dialogHistory: nameOf(script.dialogHistory),
});

/** `storedUnder` gives what `writePart` made. Scripts that are read by one reader share their parts. */
export function outlineReader(storedUnder: (name: string) => unknown) {
  const parts = new Map<string, ScriptPart>();

  function partAt<Part extends ScriptPart>(name: string, read: (stored: unknown) => Part): Part {
    const part = parts.get(name) ?? read(storedUnder(name));
    parts.set(name, part);
    names.set(part, name);
    return part as Part;
  }

  const readEpisode = (stored: unknown) => EpisodeModel.fromMap(new RecordReader(stored));
  const readChat = (stored: unknown) => readList(stored, ChatMessageModel.fromMap);

  return (outline: Outline): ScriptModel =>
    ScriptModel.fromMap(new RecordReader({ ...outline, episodes: [] })).copyWith({
      episodes: outline.episodes.map((name) => partAt(name, readEpisode)),
      dialogHistory: partAt(outline.dialogHistory, readChat),
    });
}
