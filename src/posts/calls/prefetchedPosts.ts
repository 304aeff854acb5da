import { itemsIn } from "../../api/itemsIn";
import { readList } from "../../kernel/RecordReader";
import { type Post, readPost } from "../Post";
import { firstReply } from "./firstReply";
import { streamCall } from "./streamCall";

let waiting: Promise<readonly unknown[]> | undefined;

/** Loads the first posts of the home feed before the app has loaded, for a phone that has kept none. */
export async function prefetchPosts(count: number): Promise<Post[]> {
  waiting ??= firstReply(streamCall()).then(itemsIn, () => []);
  return readList((await waiting).slice(0, count), readPost);
}

export async function takePrefetchedPosts(): Promise<Post[]> {
  const records = await waiting;
  waiting = undefined;
  return readList(records ?? [], readPost);
}
