import { ChatMessageModel } from "../api/scripts/ChatMessageModel";
import { EpisodeModel } from "../api/scripts/EpisodeModel";
import { ScriptModel } from "../api/scripts/ScriptModel";
import { readList, RecordReader } from "../kernel/RecordReader";

/** Each part is stored by itself, so that a change to one doesn't rewrite the others. */
type Part = EpisodeModel | ScriptModel["dialogHistory"];

/** A script as it is stored, with only the storage keys of its episodes and its chat. */
export interface StoredScript {
  readonly episodes: readonly string[];
  readonly dialogHistory: string;
}

const names = new WeakMap<Part, string>();

export function nameOf(part: Part): string {
  const name = names.get(part) ?? crypto.randomUUID();
  names.set(part, name);
  return name;
}

export const partsOf = ({ episodes, dialogHistory }: ScriptModel): Part[] => [
  ...episodes,
  dialogHistory,
];

export const namesIn = ({ episodes, dialogHistory }: StoredScript): string[] => [
  ...episodes,
  dialogHistory,
];

export const writePart = (part: Part): object =>
  part instanceof EpisodeModel ? part.toMap() : part.map((message) => message.toMap());

export const storedScriptOf = (script: ScriptModel): StoredScript => ({
  ...script.copyWith({ episodes: [], dialogHistory: [] }).toMap(),
  episodes: script.episodes.map(nameOf),
  dialogHistory: nameOf(script.dialogHistory),
});

const readEpisode = (stored: unknown) => EpisodeModel.fromMap(new RecordReader(stored));
const readChat = (stored: unknown) => readList(stored, ChatMessageModel.fromMap);

export function storedScriptReader(storedUnder: (name: string) => unknown) {
  const parts = new Map<string, Part>();

  function partAt<Kind extends Part>(name: string, read: (stored: unknown) => Kind): Kind {
    const part = parts.get(name) ?? read(storedUnder(name));
    parts.set(name, part);
    names.set(part, name);
    return part as Kind;
  }

  return (stored: StoredScript): ScriptModel =>
    ScriptModel.fromMap(new RecordReader({ ...stored, episodes: [] })).copyWith({
      episodes: stored.episodes.map((name) => partAt(name, readEpisode)),
      dialogHistory: partAt(stored.dialogHistory, readChat),
    });
}
