import { isRecord } from "../kernel/RecordReader";
import { BEFORE_PHRASE, keepBoth, mergeTexts } from "./mergeTexts";

/** Fields that nobody edits, and `overview`, which repeats `description`. */
const NOTES = new Set([
  "createdAt",
  "updatedAt",
  "lastCached",
  "userId",
  "projectId",
  "episodeId",
  "overview",
]);

/** A part that one side has removed stays removed if the other side has changed only these fields. */
const NOTES_AND_CHOICES = new Set([
  ...NOTES,
  "episodeNumber",
  "sceneNumber",
  "selected_image_url",
  "faceId",
]);

/** Fields with room for several sentences, so that a merge can keep the words of both sides. */
const LONG_TEXTS = new Set([
  "description",
  "overview",
  "personality",
  "background",
  "appearance",
  "stageDirection",
  "content",
  "image_prompt",
  "video_prompt",
]);

/** Decides what remains where both sides have changed the same words. */
type Settle = (
  mine: string,
  theirs: string,
  field: string,
  former: string,
  whole: string,
) => string;

export const keepWords: Settle = (mine, theirs, field) =>
  LONG_TEXTS.has(field) ? keepBoth(mine, theirs) : mine;

export function merge(
  base: unknown,
  mine: unknown,
  theirs: unknown,
  settle: Settle,
  field = "",
): unknown {
  if (isSame(mine, base) || isSame(mine, theirs)) return theirs;
  if (isSame(theirs, base)) return mine;
  if (Array.isArray(mine) && Array.isArray(theirs))
    return mergeLists(Array.isArray(base) ? base : [], mine, theirs, settle);
  if (isRecord(mine) && isRecord(theirs)) {
    const former = isRecord(base) ? base : {};
    const names = new Set([...Object.keys(theirs), ...Object.keys(mine)]);
    return Object.fromEntries(
      [...names].map((name) => [name, merge(former[name], mine[name], theirs[name], settle, name)]),
    );
  }
  if (typeof mine !== "string" || typeof theirs !== "string") return mine ?? theirs;
  const former = typeof base === "string" ? base : "";
  const settled = (my: string, their: string) => settle(my, their, field, former, mine);
  if (!LONG_TEXTS.has(field)) return settled(mine, theirs);
  const border = field.endsWith("_prompt") ? BEFORE_PHRASE : undefined;
  return mergeTexts(former, mine, theirs, settled, border);
}

/**
 * Merges a form with `now`, the newest values from outside the form. Where both have changed the same words
 * since the form was `opened`, the person's own stay.
 */
export const mergeForm = <Form extends object>(opened: Form, form: Form, now: Form): Form =>
  merge(opened, form, now, (mine) => mine) as Form;

/** Compares plain data without the `ignored` fields. An empty text, an empty list and 0 count as missing. */
export function isSame(one: unknown, other: unknown, ignored = NOTES): boolean {
  if (one === other || (isEmpty(one) && isEmpty(other))) return true;
  if (one instanceof Date || other instanceof Date) return Number(one) === Number(other);
  if (Array.isArray(one) && Array.isArray(other))
    return one.length === other.length && one.every((each, at) => isSame(each, other[at], ignored));
  if (!isRecord(one) || !isRecord(other)) return false;
  return (
    Object.keys(one).every(
      (name) => ignored.has(name) || isSame(one[name], other[name], ignored),
    ) &&
    Object.keys(other).every((name) => name in one || ignored.has(name) || isEmpty(other[name]))
  );
}

const isEmpty = (value: unknown) =>
  value == null || value === "" || value === 0 || (Array.isArray(value) && value.length === 0);

function mergeLists(
  base: unknown[],
  mine: unknown[],
  theirs: unknown[],
  settle: Settle,
): unknown[] {
  const [former, ours, others] = [byIdentity(base), byIdentity(mine), byIdentity(theirs)];
  const stays = (key: unknown) => {
    if (ours.has(key) && others.has(key)) return true;
    if (!former.has(key)) return true;
    return !isSame(former.get(key), ours.get(key) ?? others.get(key), NOTES_AND_CHOICES);
  };
  return orderOf([...others.keys()], [...ours.keys()])
    .filter(stays)
    .map((key) => {
      if (!others.has(key)) return ours.get(key);
      if (!ours.has(key)) return others.get(key);
      const versions = [former.get(key), ours.get(key), others.get(key)] as const;
      return isShot(versions[2]) ? mergeShots(...versions, settle) : merge(...versions, settle);
    });
}

const isShot = (item: unknown) => isRecord(item) && item.shot_number !== undefined;

/** After a new plan of the scene, the new shot is taken whole. */
function mergeShots(base: unknown, mine: unknown, theirs: unknown, settle: Settle): unknown {
  const [former, ours, others] = [base, mine, theirs].map((shot) => (isRecord(shot) ? shot : {}));
  if (others!.description !== former!.description) return theirs;
  if (ours!.description !== former!.description) return mine;
  const shot = merge(base, mine, theirs, settle) as typeof ours;
  // Drops the choice of a picture that `theirs` has replaced.
  const hasOthers = !isSame(others!.generated_images, former!.generated_images);
  const { generated_images: pictures, selected_image_url: chosen } = shot!;
  const isOwn = Array.isArray(pictures) && pictures.includes(chosen);
  return hasOthers && !isOwn ? { ...shot, selected_image_url: others!.selected_image_url } : shot;
}

function byIdentity(list: unknown[]): Map<unknown, unknown> {
  return new Map(list.map((item) => [isRecord(item) ? (item.id ?? item.shot_number) : item, item]));
}

/**
 * Merges the orders of two lists: [a, x, b] and [a, y, b] become [a, x, y, b]. The first list keeps its
 * order.
 */
function orderOf(first: unknown[], second: unknown[]): unknown[] {
  const order = [...first];
  const isShared = new Set(second);
  let place = 0;
  for (const key of second) {
    const found = order.indexOf(key);
    if (found < 0) order.splice(place, 0, key);
    place = (found < 0 ? place : found) + 1;
    while (place < order.length && !isShared.has(order[place])) place++;
  }
  return order;
}
