/*
 * Asks the server for the message home, for pages of messages and for campaigns, and turns the
 * replies into typed records. The paged lists share one path: send the page and size, read the
 * items, pass on what they tell about follows, then work out whether more pages exist. Follow
 * states go to the shared `follows`, so loading messages can also change what other parts know
 * about a person.
 */
import { type Page, pageOfTotal } from "../kernel/PagedList";
import { readList, RecordReader } from "../kernel/RecordReader";
import { follows } from "./follow";
import { itemsIn } from "./itemsIn";
import { type MessageApiRecord, readMessageApiRecord } from "./MessageApiRecord";
import { MessageHomeSnapshot } from "./MessageHomeSnapshot";
import { request } from "./request";
import { unquoted } from "./unquoted";

/** A campaign for the card on the home feed. */
export interface MessageActivityEntry {
  readonly id: string;
  readonly title: string;
  readonly details: string;
  readonly url: string;
  readonly backgroundImageUrl: string;
}

/**
 * Sent with each paged request, and used for the page calculation when the reply names no size.
 */
const PAGE_SIZE = 10;

export async function getMessageHome(): Promise<MessageHomeSnapshot> {
  return new MessageHomeSnapshot(await request("POST", "/api/v1/user/message/home", { body: {} }));
}

/**
 * Messages of the given `MESSAGE_TYPES`. Fetching the first page may mark all of them as read, also those on
 * later pages.
 */
export function getMessageList(
  types: readonly number[],
  page: number,
): Promise<Page<MessageApiRecord>> {
  return fetchMessages("/api/v1/user/message/list", { message_type_list: types, page });
}

/** Like `getMessageList`, for system notices and activities. */
export function getGlobalMessageList(
  types: readonly number[],
  page: number,
): Promise<Page<MessageApiRecord>> {
  return fetchMessages("/api/v1/user/message/global/list", { message_type_list: types, page });
}

/**
 * Sends no `message_type_list`, as this list isn't chosen by type.
 */
export function getMyCommentList(page: number): Promise<Page<MessageApiRecord>> {
  return fetchMessages("/api/v1/newPost/me/comment/list", { page });
}

/** Guests see activities too. */
export async function getActivityList(): Promise<MessageActivityEntry[]> {
  const reply = await request("POST", "/api/v1/user/message/activity/list", { body: {} });
  return readList(itemsIn(reply), (record) => {
    const content = record.inner("message_content");
    return {
      id: record.text("id").trim(),
      title: content.text("title").trim(),
      details: content.text("details").trim(),
      url: unquoted(content.text("url")),
      backgroundImageUrl: unquoted(content.text("background_image_url")),
    };
  });
}

async function fetchMessages(
  path: string,
  body: { page: number; message_type_list?: readonly number[] },
): Promise<Page<MessageApiRecord>> {
  // Keep this ahead of the request. `ask` marks the moment of asking, and the function it gives
  // takes the states once the reply is in.
  const learnFollows = follows.ask();
  const reply = await request("POST", path, { body: { ...body, size: PAGE_SIZE } });
  const record = new RecordReader(reply);
  const items = readList(itemsIn(reply), readMessageApiRecord);
  learnFollows(items.map(({ userId, isFollowed }) => [userId, isFollowed]));
  // The server's own size goes before the one asked for. If it sends 5 a page with a total of 12,
  // page 2 ends at 10 and two messages remain; counting with 10 a page would put the end at 20 and
  // stop too early.
  const size = record.optionalInteger("size") ?? PAGE_SIZE;
  const total = record.optionalInteger("total", "total_count");
  return pageOfTotal(items, { page: body.page, size, total });
}
