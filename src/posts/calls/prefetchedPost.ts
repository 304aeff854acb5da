/*
 * Keeps one early post request in the module variable `waiting`, so that `takePrefetchedPost` can
 * hand over its result later. A second `prefetchPost` replaces the entry, and taking it empties
 * the slot.
 */
import { RecordReader } from "../../kernel/RecordReader";
import { type Post, readPost } from "../Post";
import { firstReply } from "./firstReply";
import { postCall } from "./postCall";

let waiting: { readonly id: string; readonly post: Promise<Post | undefined> } | undefined;

export async function prefetchPost(id: string): Promise<Post | undefined> {
  const post = firstReply(postCall(id)).then((reply) => readPost(new RecordReader(reply)));
  // Turns a failure into undefined, so neither function rejects when the request or the reading of
  // its reply fails.
  waiting = { id, post: post.catch(() => undefined) };
  return waiting.post;
}

export async function takePrefetchedPost(id: string): Promise<Post | undefined> {
  // Another id leaves the entry in place for its own taker.
  if (waiting?.id !== id) return undefined;
  const { post } = waiting;
  waiting = undefined;
  return post;
}
