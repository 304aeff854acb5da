import { itemsIn } from "../../api/itemsIn";
import { readList } from "../../kernel/RecordReader";
import { type Post, readPost } from "../Post";
import { firstReply } from "./firstReply";
import { streamCall } from "./streamCall";

let waiting: Promise<readonly unknown[]> | undefined;

/** A newcomer's first posts, asked for before the app is there to do it. None when that fails. */
export async function prefetchPosts(count: number): Promise<Post[]> {
  waiting ??= firstReply(streamCall()).then(itemsIn, () => []);
  return readList((await waiting).slice(0, count), readPost);
}

/** All of them, for the app, which then need not ask again. */
export async function takePrefetchedPosts(): Promise<Post[]> {
  const records = await waiting;
  waiting = undefined;
  return readList(records ?? [], readPost);
}
