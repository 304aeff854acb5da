/*
 * Turns a refusal for lack of points into the two counts that the server put somewhere in its
 * reply. The failure's message decides whether it is such a refusal; only then is the reply
 * searched, and a count that can't be read stays undefined.
 */
import { ApiError } from "./ApiError";
import { findDeep } from "./findDeep";

export interface PointsShortfall {
  /** In whole points. */
  readonly requiredPoints?: number;
  readonly currentPoints?: number;
}

const WORDS = /积分不足|积分不够|余额不足|insufficient/;
const REQUIRED_NAMES = ["required_points", "requiredpoints", "need_points"];
const CURRENT_NAMES = ["current_points", "currentpoints", "points", "balance"];

export function pointsShortfall(failure: unknown): PointsShortfall | undefined {
  if (!(failure instanceof ApiError) || !WORDS.test(failure.message)) return undefined;
  return {
    requiredPoints: findDeep(failure.reply, REQUIRED_NAMES, readCount),
    currentPoints: findDeep(failure.reply, CURRENT_NAMES, readCount),
  };
}

/** Reads a count, which may also be a text such as "1,200". */
function readCount(value: unknown): number | undefined {
  // Objects become empty text and so no count. `Number("")` would be 0, hence the explicit NaN.
  const text = typeof value === "object" ? "" : String(value).replaceAll(",", "").trim();
  const count = text === "" ? NaN : Number(text);
  return Number.isFinite(count) ? Math.trunc(count) : undefined;
}
