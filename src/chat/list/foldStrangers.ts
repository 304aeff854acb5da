/*
 * Replaces all locked strangers with one row, placed by the newest of them. The input must be
 * sorted newest first.
 */
import type { DmConversation } from "../DmConversation";

type ListedRow = DmConversation | "strangers";

export function foldStrangers(newestFirst: readonly DmConversation[]): ListedRow[] {
  const newestStranger = newestFirst.find(isLocked);
  const known = newestFirst.filter((conversation) => !isLocked(conversation));
  if (!newestStranger) return known;
  // Strictly older, so known conversations of the same time stay above. If none is older, the row
  // goes last.
  const place = known.findIndex(({ latestTime }) => latestTime < newestStranger.latestTime);
  return place < 0
    ? [...known, "strangers"]
    : [...known.slice(0, place), "strangers", ...known.slice(place)];
}

const isLocked = ({ mode }: DmConversation) => mode === "strangerLocked";
