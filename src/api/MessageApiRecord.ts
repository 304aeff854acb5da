/*
 * Turns a notice, whose fields may have various names and sit at various depths, into one flat
 * record. `MESSAGE_PARTS` names the nested objects and `MESSAGE_PLACES` lists where to look for
 * each field, in order of preference. The link is found first, because the ids inside it serve as
 * one more place for the other fields. What has no type of its own gets one from the comment and
 * post data it carries.
 */
import { isRecord, RecordReader } from "../kernel/RecordReader";
import { tieIn } from "./Person";
import { MESSAGE_PARTS, MESSAGE_PLACES, type MessagePlace } from "./messagePlaces";

type Source = Readonly<Record<string, unknown>>;

/** One notice, such as a like or a system message. Missing texts are empty. */
export interface MessageApiRecord {
  readonly id: string;
  readonly messageType: number;
  readonly title: string;
  readonly content: string;
  /** The long text of a system or activity notice. Without one, the same text as in `content`. */
  readonly details: string;
  /** The person who acted, for example who liked a post. */
  readonly userId: string;
  readonly userName: string;
  readonly avatarUrl: string;
  /** Whether the reader follows the person who acted; undefined if the server doesn't say. */
  readonly isFollowed?: boolean | undefined;
  readonly postId: string;
  readonly coverUrl: string;
  readonly commentId: string;
  readonly linkUrl: string;
  readonly linkName: string;
  readonly createdAt?: Date;
  readonly raw: Source;
}

export const MESSAGE_TYPES = {
  postLike: 0,
  postFavorite: 1,
  userFollow: 2,
  commentReply: 3,
  commentLike: 4,
  postComment: 5,
  system: 6,
  activity: 7,
} as const;

export function readMessageApiRecord(record: RecordReader): MessageApiRecord {
  const raw = record.source;
  // Takes the first name of each part that holds an object. A part without one stays undefined,
  // and `findIn` then searches an empty object.
  const parts = mapValues(MESSAGE_PARTS, (names) => names.map((name) => raw[name]).find(isRecord));
  // At this point `parts` has no `link` yet, so the link itself can't be looked up there.
  const link = idsInLink(find(raw, parts, MESSAGE_PLACES.linkUrl));
  const found = new RecordReader(
    mapValues(MESSAGE_PLACES, (places) => find(raw, { ...parts, link }, places)),
  );
  const text = (name: keyof typeof MESSAGE_PLACES) => found.text(name).trim();

  return {
    id: record.filledText("message_id", "msg_id", "id") ?? "",
    messageType: found.integer("messageType") || guessType(record),
    title: text("title"),
    content: text("content"),
    details: detailsOf(record) || text("content"),
    userId: text("userId"),
    userName: text("userName"),
    avatarUrl: text("avatarUrl"),
    isFollowed: tieIn(found, "isFollowed"),
    postId: text("postId"),
    coverUrl: text("coverUrl"),
    commentId: text("commentId"),
    linkUrl: text("linkUrl"),
    linkName: text("linkName"),
    createdAt: found.date("createdAt"),
    raw,
  };
}

/**
 * The first place with a filled value wins, so the order of `places` decides between a message
 * that has several.
 */
function find(
  message: Source,
  parts: Readonly<Record<string, Source | undefined>>,
  places: readonly MessagePlace[],
): unknown {
  for (const [where, ...names] of places) {
    const value =
      where === "anywhere"
        ? findAnywhere(message, names)
        : findIn(where === "message" ? message : parts[where], names);
    if (value !== undefined) return value;
  }
  return undefined;
}

/**
 * Gives undefined if no name is filled, which makes `find` go on to the next place.
 */
function findIn(source: Source = {}, names: readonly string[]): unknown {
  const name = names.find((each) => isFilled(each, source[each]));
  return name && source[name];
}

/**
 * Searches depth first, but a match on one level comes before anything nested below it. Keys are
 * trimmed and put in lower case before the comparison, so `names` must be in lower case. The
 * source must not contain itself, or the search might not end.
 */
function findAnywhere(source: object, names: readonly string[]): unknown {
  const own = Object.entries(source).find(
    ([name, value]) => names.includes(name.trim().toLowerCase()) && isFilled(name, value),
  );
  if (own) return own[1];
  for (const inner of Object.values(source)) {
    const value =
      typeof inner === "object" && inner !== null ? findAnywhere(inner, names) : undefined;
    if (value !== undefined) return value;
  }
  return undefined;
}

/** Some servers send 0 for a missing id. */
function isFilled(name: string, value: unknown): boolean {
  // Objects and lists count as empty here, so only plain values are found.
  const text = typeof value === "object" ? "" : String(value ?? "").trim();
  // The zero rule is for names that end in "id": `post_id: 0` is missing, but `is_followed: 0` is
  // a value.
  return text !== "" && !(text === "0" && /id$/i.test(name.trim()));
}

/** The ids of the post and the comment in a link such as ".../post/12?comment_id=3". */
function idsInLink(link: unknown): Source {
  const url = String(link ?? "").trim();
  // The base address lets relative links be read. For example, "/posts/7?reply_comment_id=3" gives
  // post 7 and comment 3. An id in the query goes before the one in the path, so "/post/12?id=8"
  // gives post 8.
  if (!URL.canParse(url, "app://app")) return {};
  const { pathname, searchParams } = new URL(url, "app://app");
  const query = new RecordReader(Object.fromEntries(searchParams));
  return {
    post_id:
      query.filledText("post_id", "postId", "id") ?? /\/posts?\/([^/]+)/i.exec(pathname)?.[1],
    comment_id: query.filledText("comment_id", "commentId", "reply_comment_id"),
  };
}

/**
 * Runs whenever no type other than 0 was read, so a notice that is marked as `postLike` is judged
 * here as well.
 */
function guessType(record: RecordReader): number {
  const hasComment = record.value("comment_id", "to_comment_id", "to_comment_info") !== undefined;
  // With `post_info` and `comment_id: 5` alone, the result is `postComment`. If `to_comment_id: 9`
  // comes with them, it is `commentReply`.
  if (!isRecord(record.value("post_info")) || !hasComment) return MESSAGE_TYPES.postLike;
  const answered =
    record.text("to_comment_id", "parent_comment_id") ||
    record.inner("to_comment_info").filledText("comment_id", "content");
  return answered ? MESSAGE_TYPES.commentReply : MESSAGE_TYPES.postComment;
}

/**
 * Names on the message itself go before those inside its content, and `desc` counts only inside.
 */
function detailsOf(record: RecordReader): string {
  const content = record.inner("message_content", "messageContent");
  return (
    record.filledText("details", "message_details") ??
    content.filledText("details", "message_details", "desc") ??
    ""
  );
}

function mapValues<Key extends string, From, To>(
  source: Readonly<Record<Key, From>>,
  map: (value: From) => To,
): Record<Key, To> {
  // Keeps each key even if its new value is undefined.
  const entries = Object.entries<From>(source).map(([key, value]) => [key, map(value)]);
  return Object.fromEntries(entries) as Record<Key, To>;
}
