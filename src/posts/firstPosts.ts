import { getBaseHeaders } from "../api/getBaseHeaders";
import { HttpString } from "../api/HttpString";
import { itemsIn } from "../api/itemsIn";
import { isRecord, readList } from "../kernel/RecordReader";
import { readPost } from "./Post";
import { PostConverter } from "./PostConverter";
import { streamCall } from "./streamCall";
import type { WaterfallItem } from "./WaterfallItem";

type Posts = readonly WaterfallItem[] | undefined;

let waiting: Promise<Posts> | undefined;

/** Asks for a newcomer's first posts before the app is there to do it. Gives nothing when that fails. */
export function askForFirstPosts(): Promise<Posts> {
  return (waiting = fetchFirstPosts().catch(() => undefined));
}

/** For the app, which then need not ask again. */
export function takeFirstPosts(): Promise<Posts> | undefined {
  const posts = waiting;
  waiting = undefined;
  return posts;
}

async function fetchFirstPosts(): Promise<Posts> {
  const { path, body } = streamCall();
  const response = await fetch(new URL(path, HttpString.apiRootUrl), {
    method: "POST",
    headers: { ...getBaseHeaders(), apikey: HttpString.authPublicKey },
    body: JSON.stringify(body),
    redirect: "error",
  });
  const reply: unknown = await response.json();
  if (!response.ok || !isRecord(reply) || reply.success === false) return undefined;
  return readList(itemsIn(reply.data), readPost).map(PostConverter.convertToWaterfallItem);
}
