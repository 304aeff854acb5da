/**
 * Finds out which scenes and lines are the former ones. A server or the assistant may have given them other
 * ids, or none: then they are recognised by what they hold.
 */

import type { DialogueModel } from "../api/scripts/DialogueModel";
import type { SceneModel } from "../api/scripts/SceneModel";
import { withNewId } from "./changePart";
import { isLeftIn, textOf } from "./losses";

/** Fields that must all be equal. The place in the list counts as one. */
type Fields<Part> = readonly (keyof Part | "place")[];

/** The surest first. */
type Likenesses<Part> = readonly (Fields<Part> | ((part: Part, former: Part) => boolean))[];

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
  (scene, former) => isLeftIn(textOf(scene), textOf(former)),
];

const BY_PLACE = ["place"] as const;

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
  if (scenes.some(({ id }) => id)) return recognise(scenes, formerScenes, [["id"]]);
  // Once one has come or gone, the others have moved on.
  const arePlaced = scenes.length === formerScenes.length;
  return recognise(scenes, formerScenes, [...LIKE_SCENES, ...(arePlaced ? [BY_PLACE] : [])]);
}

function recognise<Part>(
  parts: readonly Part[],
  formerParts: readonly Part[],
  likenesses: Likenesses<Part>,
): (Part | undefined)[] {
  const found: (Part | undefined)[] = [];
  for (const likeness of likenesses)
    for (const [index, part] of parts.entries())
      found[index] ??= formerParts.find((former, place) => {
        if (found.includes(former)) return false;
        if (typeof likeness === "function") return likeness(part, former);
        return likeness.every((field) =>
          field === "place" ? place === index : former[field] === part[field],
        );
      });
  return found;
}
