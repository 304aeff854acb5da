import type { DialogueModel } from "../api/scripts/DialogueModel";

/** Server and assistant needn't keep the ids of lines or of their speakers: then a line is known by its place. */
export function asFormerLines(
  lines: readonly DialogueModel[],
  formerLines: readonly DialogueModel[],
): DialogueModel[] {
  const [ids, formerIds] = [idsOf(lines), idsOf(formerLines)];
  return lines.map((line, index) => {
    const former = formerLines[index];
    if (!former || formerIds.has(line.id) || ids.has(former.id)) return line;
    return line.copyWith({ id: former.id, characterId: line.characterId || former.characterId });
  });
}

const idsOf = (lines: readonly DialogueModel[]) => new Set(lines.map(({ id }) => id));
