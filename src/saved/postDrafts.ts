import { computed } from "mobx";
import { now } from "../kernel/clock";
import type { Decision } from "../kernel/Decision";
import { readList, type RecordReader } from "../kernel/RecordReader";
import { changeLists, type ListChange, OwnedList } from "./OwnedList";

type Fields = Readonly<Record<string, unknown>>;
type Owner = string | undefined;

export interface DraftContent {
  readonly title?: string;
  readonly content?: string;
  readonly media_items?: readonly Fields[];
  readonly adcode?: string;
  readonly city_name?: string;
  readonly publish_to_circle?: boolean;
  readonly publish_to_home?: boolean;
  readonly is_similar_post?: boolean;
  readonly from_assets?: boolean;
  readonly original_content?: Fields;
  readonly ai_prompt_summary?: string;
  readonly cover_url?: string;
  /** 0 if the post is marked as made by AI, otherwise 1 or missing. */
  readonly is_ai?: number;
}

export interface Draft extends DraftContent {
  readonly id: string;
  /** The id of the draft's first version. */
  readonly origin: string;
  readonly title: string;
  readonly media_items: readonly Fields[];
  readonly created_at: string;
  readonly updated_at: string;
}

/**
 * The version of a draft that an editor has seen. The editor may replace or delete only this version, not a
 * newer one.
 */
export type SeenDraft = Pick<Draft, "id" | "origin" | "updated_at">;

function readDraft(record: RecordReader): Draft {
  const id = record.filledText("id");
  if (id === undefined) throw new TypeError("A draft without an id");
  return {
    ...record.source,
    id,
    origin: record.filledText("origin") ?? id,
    title: record.text("title"),
    media_items: readList(record.value("media_items"), (item) => item.source),
    created_at: record.text("created_at"),
    updated_at: record.text("updated_at", "created_at"),
  };
}

const saved = new OwnedList("post_drafts", readDraft);
/**
 * Drafts that an open editor stores by itself. They have a list of their own, since it is rewritten while the
 * person types.
 */
const held = new OwnedList("held_post_drafts", readDraft);

const allSaved = computed(() => saved.read());
const all = computed(() =>
  [...held.read(), ...allSaved.get()].toSorted((a, b) => b.updated_at.localeCompare(a.updated_at)),
);

let lastTime = 0;

/** Milliseconds since the epoch, always more than at the last call. */
function uniqueTime(): number {
  lastTime = Math.max(now(), lastTime + 1);
  return lastTime;
}

/** Another tab may have begun a draft in the same millisecond. */
function freeId(drafts: readonly Draft[], time: number): string {
  const id = String(time);
  return drafts.some((draft) => draft.id === id) ? freeId(drafts, time + 1) : id;
}

const isAmong =
  (seen: readonly SeenDraft[]) =>
  ({ id, updated_at }: SeenDraft): boolean =>
    seen.some((one) => one.id === id && one.updated_at === updated_at);

const without = (seen: readonly SeenDraft[]) => (drafts: Draft[]) =>
  drafts.filter((draft) => !isAmong(seen)(draft));

async function put(
  list: typeof saved,
  content: DraftContent,
  former: readonly SeenDraft[],
  owner: Owner,
  others: readonly ListChange[] = [],
): Promise<SeenDraft> {
  const time = uniqueTime();
  const updated_at = new Date(time).toISOString();
  let seen: SeenDraft = { id: "", origin: "", updated_at };
  const change = list.planned((drafts) => {
    const replaced = drafts.find(isAmong(former));
    const id = replaced?.id ?? freeId(drafts, time);
    seen = { ...seen, id, origin: former[0]?.origin ?? id };
    const created_at = replaced?.created_at ?? updated_at;
    const draft = { title: "", media_items: [], ...content, ...seen, created_at };
    return [draft, ...without(former)(drafts)];
  }, owner);
  await changeLists([change, ...others]);
  return seen;
}

export const postDrafts = {
  latestFirst: (): Draft[] => all.get(),

  find(id: string | undefined, owner?: Owner): Draft | undefined {
    return [...held.read(owner), ...saved.read(owner)].find((draft) => draft.id === id);
  },

  /** Stores a draft that is still being written. Drafts that the person has saved stay as they are. */
  hold(content: DraftContent, former: readonly SeenDraft[], owner?: Owner): Promise<SeenDraft> {
    return put(held, content, former, owner);
  },

  save(
    content: DraftContent,
    former: readonly SeenDraft[] = [],
    owner?: Owner,
    others: readonly ListChange[] = [],
  ): Promise<SeenDraft> {
    return put(saved, content, former, owner, [held.planned(without(former), owner), ...others]);
  },

  letGo(
    former: readonly SeenDraft[],
    owner?: Owner,
    others: readonly ListChange[] = [],
  ): Promise<void> {
    const changes = [held, saved].map((list) => list.planned(without(former), owner));
    return changeLists([...changes, ...others]);
  },

  /** Deletes a draft that the person has picked from the list, even if it has changed since. */
  delete(id: string, _decision: Decision): Promise<void> {
    const edit = (drafts: Draft[]) => drafts.filter((draft) => draft.id !== id);
    return changeLists([held.planned(edit), saved.planned(edit)]);
  },
};
