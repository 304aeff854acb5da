import { session } from "../api/Session";
import { KeyedQueue } from "../kernel/KeyedQueue";
import { readList, type RecordReader } from "../kernel/RecordReader";
import { files } from "../platform/files";
import { keepFiles } from "./keepFiles";
import { OwnedList } from "./OwnedList";

type Fields = Readonly<Record<string, unknown>>;

/** What an editor puts into a draft and gets back unchanged, but for the paths of its files. */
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
  /** 0 for a post made by AI, 1 for any other. */
  readonly is_ai?: number;
}

export interface Draft extends DraftContent {
  readonly id: string;
  readonly title: string;
  readonly media_items: readonly Fields[];
  readonly created_at: string;
  readonly updated_at: string;
}

function readDraft(record: RecordReader): Draft {
  const id = record.filledText("id");
  if (id === undefined) throw new TypeError("A draft without an id");
  return {
    ...record.source,
    id,
    title: record.text("title"),
    media_items: readList(record.value("media_items"), (item) => item.source),
    created_at: record.text("created_at"),
    updated_at: record.text("updated_at", "created_at"),
  };
}

const drafts = new OwnedList("post_drafts", readDraft);
const changes = new KeyedQueue();
let lastTime = 0;

/** Milliseconds since the epoch, but never the same twice. */
function uniqueTime(): number {
  lastTime = Math.max(Date.now(), lastTime + 1);
  return lastTime;
}

const folderOf = (id: string) => `drafts/${id}`;

/** The posts that people have begun and not yet published. */
export const postDrafts = {
  latestFirst(): Draft[] {
    return drafts.read().toSorted((a, b) => b.updated_at.localeCompare(a.updated_at));
  },

  /**
   * Saves a new draft, or the one with the given id anew, and gives its id. Work that outlives a
   * change of account names the owner it began with.
   */
  save(
    content: DraftContent,
    id = String(uniqueTime()),
    owner = session.currentUser?.id,
  ): Promise<string> {
    return changes.run(id, async () => {
      const kept = await keepFiles(content, folderOf(id), `${folderOf(id)}/${uniqueTime()}`);
      const now = new Date().toISOString();
      await drafts.change((all) => {
        const former = all.find((draft) => draft.id === id);
        const draft: Draft = {
          title: "",
          media_items: [],
          ...kept,
          id,
          created_at: former?.created_at ?? now,
          updated_at: now,
        };
        return [draft, ...all.filter((other) => other.id !== id)];
      }, owner);
      return id;
    });
  },

  delete(id: string, owner = session.currentUser?.id): Promise<void> {
    return changes.run(id, async () => {
      await drafts.change((all) => all.filter((draft) => draft.id !== id), owner);
      // The draft is gone either way; a file that can't be deleted only takes room.
      await files.documents.delete(folderOf(id)).catch(() => {});
    });
  },
};
