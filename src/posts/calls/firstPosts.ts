import { getBaseHeaders } from "../../api/getBaseHeaders";
import { HttpString } from "../../api/HttpString";
import { itemsIn } from "../../api/itemsIn";
import { isRecord, readList } from "../../kernel/RecordReader";
import { type Post, readPost } from "../Post";
import { streamCall } from "./streamCall";

declare global {
  interface Window {
    /** The call has gone out with the page itself, unless the page comes from the development server. */
    firstReply?: Promise<Response>;
  }
}

let waiting: Promise<readonly unknown[]> | undefined;

/** A newcomer's first posts, asked for before the app is there to do it. None when that fails. */
export async function askForFirstPosts(count: number): Promise<Post[]> {
  waiting ??= fetchFirstPosts().catch(() => []);
  return readList((await waiting).slice(0, count), readPost);
}

/** All of them, for the app, which then need not ask again. */
export async function takeFirstPosts(): Promise<Post[]> {
  const records = await waiting;
  waiting = undefined;
  return readList(records ?? [], readPost);
}

async function fetchFirstPosts(): Promise<readonly unknown[]> {
  const response = await (window.firstReply ?? callForPosts());
  const reply: unknown = await response.json();
  const isGood = response.ok && isRecord(reply) && reply.success !== false;
  return isGood ? itemsIn(reply.data) : [];
}

function callForPosts(): Promise<Response> {
  const { path, body } = streamCall();
  return fetch(new URL(path, HttpString.apiRootUrl), {
    method: "POST",
    headers: getBaseHeaders(),
    body: JSON.stringify(body),
    redirect: "error",
  });
}
