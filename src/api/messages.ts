import { type Page, pageOfTotal } from "../kernel/PagedList";
import { isRecord, readList, RecordReader } from "../kernel/RecordReader";
import { ApiError } from "./ApiError";
import { follows } from "./follow";
import { itemsIn } from "./itemsIn";
import { type MessageApiRecord, readMessageApiRecord } from "./MessageApiRecord";
import { MessageHomeSnapshot } from "./MessageHomeSnapshot";
import { perform, request } from "./request";

/** A campaign for the card on the home feed. */
export interface MessageActivityEntry {
  readonly id: string;
  readonly title: string;
  readonly details: string;
  readonly url: string;
  readonly backgroundImageUrl: string;
}

export interface MessagePushConfig {
  readonly likeFavorite: boolean;
  readonly followed: boolean;
  readonly comment: boolean;
  readonly review: boolean;
  readonly aiGenerated: boolean;
  readonly upgrade: boolean;
}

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

export async function getMessageConfig(): Promise<MessagePushConfig> {
  const record = readSwitches(await request("GET", "/api/v1/user/message/config"));
  const isOn = (name: string) => record.optionalFlag(name) ?? true;
  return {
    likeFavorite: isOn("like_favorite"),
    followed: isOn("followed"),
    comment: isOn("comment"),
    review: isOn("review"),
    aiGenerated: isOn("ai_generated"),
    upgrade: isOn("upgrade"),
  };
}

export async function updateMessageConfig(config: MessagePushConfig): Promise<void> {
  const config_json = {
    like_favorite: config.likeFavorite,
    followed: config.followed,
    comment: config.comment,
    review: config.review,
    ai_generated: config.aiGenerated,
    upgrade: config.upgrade,
  };
  await perform("POST", "/api/v1/user/message/config/update", { body: { config_json } });
}

async function fetchMessages(
  path: string,
  body: { page: number; message_type_list?: readonly number[] },
): Promise<Page<MessageApiRecord>> {
  const learnFollows = follows.ask();
  const reply = await request("POST", path, { body: { ...body, size: PAGE_SIZE } });
  const record = new RecordReader(reply);
  const items = readList(itemsIn(reply), readMessageApiRecord);
  learnFollows(items.map(({ userId, isFollowed }) => [userId, isFollowed]));
  const size = record.optionalInteger("size") ?? PAGE_SIZE;
  const total = record.optionalInteger("total", "total_count");
  return pageOfTotal(items, { page: body.page, size, total });
}

/** Reads the push switches. They are the reply itself, or nested in it as an object or as JSON text. */
function readSwitches(reply: unknown): RecordReader {
  const whole = new RecordReader(reply);
  const inner = whole.value("user_ge_tui_config");
  const record = isRecord(inner) ? new RecordReader(inner) : whole;
  const config = record.value("config_json");
  if (isRecord(config)) return new RecordReader(config);
  return typeof config === "string" && config.trim() ? new RecordReader(parse(config)) : record;
}

function parse(config: string): unknown {
  try {
    return JSON.parse(config);
  } catch {
    throw new ApiError("消息设置格式错误");
  }
}

function unquoted(url: string): string {
  return url
    .replaceAll("`", "")
    .trim()
    .replace(/^(["'])(.*)\1$/, "$2")
    .trim();
}
