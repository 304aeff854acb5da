/*
 * Builds the paged lists of notices and of the person's own comments. They all go through
 * keepFirst, which stores page 1 when it arrives and previews the stored page when the same list
 * is created again. For notices, page 1 is fetched through unreadNotices.read, while later pages
 * are fetched directly.
 */
import { getGlobalMessageList, getMessageList, getMyCommentList } from "../../api/messages";
import { MESSAGE_TYPES, type MessageApiRecord } from "../../api/MessageApiRecord";
import { session } from "../../api/Session";
import { type Page, PagedList } from "../../kernel/PagedList";
import { unreadNotices } from "../../services/unreadNotices";

export const LISTED = {
  likes: [MESSAGE_TYPES.postLike, MESSAGE_TYPES.postFavorite, MESSAGE_TYPES.commentLike],
  fans: [MESSAGE_TYPES.userFollow],
  comments: [MESSAGE_TYPES.postComment, MESSAGE_TYPES.commentReply],
  system: [MESSAGE_TYPES.system],
  activities: [MESSAGE_TYPES.activity],
} as const;

export type NoticeListName = keyof typeof LISTED;

/** The first page of each list, as last loaded. It shows while the new one is loading. */
const firstPages = new Map<string, readonly MessageApiRecord[]>();

const fetchGlobally = new Set<NoticeListName>(["system", "activities"]);

export function createNoticeList(name: NoticeListName): PagedList<MessageApiRecord> {
  const types = LISTED[name];
  const fetch = fetchGlobally.has(name) ? getGlobalMessageList : getMessageList;
  return keepFirst(name, (page) =>
    page === 1 ? unreadNotices.read(types, () => fetch(types, 1)) : fetch(types, page),
  );
}

export const createOwnComments = () => keepFirst("own comments", getMyCommentList);

function keepFirst(
  name: string,
  fetch: (page: number) => Promise<Page<MessageApiRecord>>,
): PagedList<MessageApiRecord> {
  // The user's id keeps one account's notices from being previewed to another: the fans of user 7
  // are stored under "7:fans".
  const key = () => `${session.currentUser?.id}:${name}`;
  const list = new PagedList(
    async (page) => {
      // Taken before the wait, so that an answer arriving after a change of account is still
      // stored for the account that asked.
      const owned = key();
      const answer = await fetch(page);
      if (page === 1) firstPages.set(owned, answer.items);
      return answer;
    },
    name === "fans" ? personIn : idIn,
  );
  list.preview(firstPages.get(key()) ?? []);
  return list;
}

/**
 * Without an id, two records with the same title, content and time get the same key.
 */
const idIn = ({ id, title, content, createdAt }: MessageApiRecord) =>
  id || [title, content, createdAt?.getTime()].join("|");

/** Gives all follows by one person the same key, so that the person is listed only once. */
const personIn = (record: MessageApiRecord) => record.userId || record.userName || idIn(record);
