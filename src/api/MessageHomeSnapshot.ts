/*
 * Sums up a reply as an unread count and a newest message for each type. The constructor first
 * goes through the listed messages, then through the counts under fixed names, which replace those
 * from the messages. After that, the maps are only read.
 */
import { isRecord, readList, RecordReader } from "../kernel/RecordReader";
import { itemsIn } from "./itemsIn";
import { MESSAGE_TYPES, type MessageApiRecord, readMessageApiRecord } from "./MessageApiRecord";

const COUNT_NAMES = {
  post_like: MESSAGE_TYPES.postLike,
  post_favorite: MESSAGE_TYPES.postFavorite,
  user_follow: MESSAGE_TYPES.userFollow,
  comment_back: MESSAGE_TYPES.commentReply,
  comment_like: MESSAGE_TYPES.commentLike,
  comment_post: MESSAGE_TYPES.postComment,
  system: MESSAGE_TYPES.system,
  activity: MESSAGE_TYPES.activity,
};

export class MessageHomeSnapshot {
  private readonly counts = new Map<number, number>();
  private readonly latest = new Map<number, MessageApiRecord>();

  /** Reads the newest message of each type, and how many are unread. */
  constructor(reply: unknown) {
    for (const message of readList(itemsIn(reply), readMessageApiRecord)) this.take(message);
    const named = new RecordReader(reply);
    for (const [name, type] of Object.entries(COUNT_NAMES)) {
      const value = named.value(name);
      if (value === undefined) continue;
      // Both `post_like: 3` and `post_like: { count: 3 }` give 3.
      const counted = isRecord(value) ? named.inner(name) : new RecordReader({ count: value });
      this.counts.set(type, counted.integer("count", "total"));
    }
  }

  countOf(type: number): number {
    return this.counts.get(type) ?? 0;
  }

  latestOf(type: number): MessageApiRecord | undefined {
    return this.latest.get(type);
  }

  private take(message: MessageApiRecord): void {
    const { messageType: type, createdAt } = message;
    const count = new RecordReader(message.raw).integer(
      "count",
      "message_count",
      "unread_count",
      "total",
      "message_total",
    );
    // A message without a count must not wipe the one that an earlier message of its type gave.
    if (count > 0) this.counts.set(type, count);

    const newest = this.latest.get(type);
    // A missing date counts as 0, so it loses to a later date. Between equal dates, the message
    // further down the list wins.
    if (!newest || Number(createdAt ?? 0) >= Number(newest.createdAt ?? 0))
      this.latest.set(type, message);
  }
}
