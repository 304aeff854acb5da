import type { DialogueModel } from "../api/scripts/DialogueModel";
import type { SceneModel } from "../api/scripts/SceneModel";
import { withNewId } from "./changePart";
import { isLeftIn, textOf } from "./losses";

/** Fields that must all be equal. "place" means the position in the list. */
type Fields<Part> = readonly (keyof Part | "place")[];

/** The ways to match a part with its former version, the surest first. */
type Likenesses<Part> = readonly (Fields<Part> | ((part: Part, former: Part) => boolean))[];

/** The same words count more than the same id, since an id may be made from the line's position. */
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

export function formerScenesOf(scenes: readonly SceneModel[], formerScenes: readonly SceneModel[]) {
  if (scenes.some(({ id }) => id)) return recognise(scenes, formerScenes, [["id"]]);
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
