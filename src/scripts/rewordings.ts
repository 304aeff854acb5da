import type { CharacterModel } from "../api/scripts/CharacterModel";
import { ChatMessageModel } from "../api/scripts/ChatMessageModel";
import { SceneModel } from "../api/scripts/SceneModel";
import type { ScriptModel } from "../api/scripts/ScriptModel";
import { now } from "../kernel/clock";
import { renameSpeakers, replaceNames } from "./castNames";
import { allParts, changePart, idsIn, type ScriptPart } from "./changePart";
import { keepWords } from "./merge";
import { mergeScripts } from "./mergeScripts";

const QUOTE_LENGTH = 20;

/** A text that the assistant has changed. */
export interface Rewording {
  readonly from: string;
  readonly to: string;
}

export function withAnswer(sent: ScriptModel, mine: ScriptModel, answered: ScriptModel) {
  const kept = new Set(wordsInRemoved(sent, mine, answered));
  const merged = mergeScripts(sent, withFormerShots(sent, mine, answered), answered, (words) => {
    kept.add(words);
    return words;
  });
  const { id, dialogHistory } = mine;
  return withKeptNotice(merged.copyWith({ id, dialogHistory, updatedAt: new Date(now()) }), kept);
}

/** Undoes changes to the shots of scenes that the answer has removed. */
function withFormerShots(sent: ScriptModel, mine: ScriptModel, answered: ScriptModel): ScriptModel {
  const left = idsIn(answered);
  const replaced = allParts(sent).flatMap((part) =>
    part instanceof SceneModel && !left.has(part.id) ? part : [],
  );
  return replaced.reduce((script, { id, shots }) => changePart(script, id, { shots }), mine);
}

export function withTheirs(
  base: ScriptModel,
  mine: ScriptModel,
  theirs: ScriptModel,
  rewordings: readonly Rewording[] = [],
): ScriptModel {
  const kept = new Set(wordsInRemoved(base, theirs, mine));
  const changes = rewordingsBetween(base, theirs);
  const cast = [...mine.characters, ...theirs.characters];
  const renamed = (text: string) =>
    replaceNames(text, base, (character) => newNameOf(character, changes, cast));
  const merged = mergeScripts(base, mine, theirs, (ours, others, field, former, whole) => {
    if (hasReworded(rewordings, former, whole)) {
      kept.add(others);
      return others;
    }
    const text = renamed(former);
    const isOnlyRenamed = text !== former && text.includes(others);
    if (isOnlyRenamed && field !== "name") return renamed(ours);
    return keepWords(ours, others, field, former, whole);
  });
  return withKeptNotice(merged, kept);
}

export const rewordingsBetween = (before: ScriptModel, after: ScriptModel): Rewording[] =>
  changesBetween(before, after).map(({ from, to }) => ({ from, to }));

/**
 * Looks for a text in which only the name has changed, since some servers can't rename the character itself.
 * The name of somebody else in the `cast` only shows that they now say or do it.
 */
function newNameOf(
  { id, name }: CharacterModel,
  changes: readonly Rewording[],
  cast: readonly CharacterModel[],
): string {
  const ownerOf = (newName: string) => cast.findLast((each) => each.name === newName)?.id ?? id;
  for (const { from, to } of changes) {
    const [before = "", ...others] = from.split(name);
    const length = name.length + (to.length - from.length) / others.length;
    const newName = to.slice(before.length, before.length + length);
    if (!newName || ownerOf(newName) !== id) continue;
    if ([before, ...others].join(newName) === to) return newName;
  }
  return name;
}

function wordsInRemoved(base: ScriptModel, written: ScriptModel, answered: ScriptModel): string[] {
  const left = idsIn(answered);
  const renamed = renameSpeakers(base, base, written.characters);
  return changesBetween(renamed, written).flatMap(({ id, to }) => (left.has(id) ? [] : [to]));
}

function changesBetween(before: ScriptModel, after: ScriptModel) {
  const former = new Map(allParts(before).map((part) => [part.id, part]));
  const changed = allParts(after).filter((part) => former.get(part.id) !== part);
  return changed.flatMap((part) =>
    Object.entries(part).flatMap(([field, to]: [string, unknown]) => {
      const from: unknown = former.get(part.id)?.[field as keyof ScriptPart];
      const isChanged = typeof from === "string" && typeof to === "string" && from !== to;
      return isChanged ? [{ id: part.id, from, to }] : [];
    }),
  );
}

function hasReworded(rewordings: readonly Rewording[], start: string, end: string): boolean {
  const reached = new Set([start]);
  for (const { from, to } of rewordings) if (reached.has(from)) reached.add(to);
  return reached.has(end);
}

function withKeptNotice(script: ScriptModel, kept: ReadonlySet<string>): ScriptModel {
  if (kept.size === 0) return script;
  const quotes = [...kept].map((text) => `  • ${quote(text)}`);
  const message = new ChatMessageModel({
    id: crypto.randomUUID(),
    content: ["这些地方您刚刚亲手改过，已保留您写的内容：", ...quotes].join("\n"),
    timestamp: new Date(now()),
    messageType: "assistant",
  });
  return script.copyWith({ dialogHistory: [...script.dialogHistory, message] });
}

const quote = (text: string) =>
  text.length > QUOTE_LENGTH ? `${text.slice(0, QUOTE_LENGTH)}…` : text || "（已清空）";
