/** Server and assistant needn't keep the ids of scenes and lines: then these are known by what they hold. */

import type { DialogueModel } from "../api/scripts/DialogueModel";
import type { SceneModel } from "../api/scripts/SceneModel";
import { withNewId } from "./changePart";

/** Fields that must all be equal, the surest set first. The place in the list counts as one. */
type Likenesses<Part> = readonly (readonly (keyof Part | "place")[])[];

/** A line's id may be made from its place, so its words go before it. */
const LIKE_LINES: Likenesses<DialogueModel> = [
  ["id", "content"],
  ["characterName", "content"],
  ["id"],
  ["place"],
];

const LIKE_SCENES: Likenesses<SceneModel> = [
  ["location", "description"],
  ["description"],
  ["place"],
];

/** Gives the lines the ids, and the speakers' ids, that they had. */
export function asFormerLines(
  lines: readonly DialogueModel[],
  formerLines: readonly DialogueModel[],
): DialogueModel[] {
  const formers = recognise(lines, formerLines, LIKE_LINES);
  return lines.map((line, index) => {
    const former = formers[index];
    if (former)
      return line.copyWith({ id: former.id, characterId: line.characterId || former.characterId });
    return formers.some((other) => other?.id === line.id) ? withNewId(line) : line;
  });
}

/** For each scene the one that it was, if any. */
export function formerScenesOf(scenes: readonly SceneModel[], formerScenes: readonly SceneModel[]) {
  const haveIds = scenes.some(({ id }) => id);
  return recognise(scenes, formerScenes, haveIds ? [["id"]] : LIKE_SCENES);
}

function recognise<Part>(
  parts: readonly Part[],
  formerParts: readonly Part[],
  likenesses: Likenesses<Part>,
): (Part | undefined)[] {
  const found: (Part | undefined)[] = [];
  for (const fields of likenesses)
    for (const [index, part] of parts.entries())
      found[index] ??= formerParts.find(
        (former, place) =>
          fields.every((field) =>
            field === "place" ? place === index : former[field] === part[field],
          ) && !found.includes(former),
      );
  return found;
}
