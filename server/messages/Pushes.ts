/*
 * Sends notifications over open sockets and keeps each person's switches for them. They all pass
 * through `send`, which checks the switch; nothing is kept here for people without a socket.
 */
import type { Accounts } from "../people/Accounts";
import type { Collection, Store } from "../store";
import type { Notice, NoticeKind } from "./Notice";
import type { Switchboard } from "./Switchboard";

export const PUSH_KINDS = [
  "like_favorite",
  "followed",
  "comment",
  "review",
  "ai_generated",
  "upgrade",
] as const;

type PushKind = (typeof PUSH_KINDS)[number];
/**
 * A missing kind counts as on: only an explicit false silences it.
 */
export type PushSwitches = Readonly<Partial<Record<PushKind, boolean>>>;

interface Push {
  readonly title: string;
  readonly body: string;
  /** The page of the app that a tap opens. */
  readonly route: string;
}

/**
 * Shared by three kinds of notices, which therefore have one switch and one page.
 */
const LIKES = { kind: "like_favorite", route: "/messages/likes" } as const;
const COMMENTS = { kind: "comment", route: "/messages/comments" } as const;

/** The push for each kind of notice about what other people do, such as a like. */
const NEWS: Partial<Record<NoticeKind, { kind: PushKind; route: string }>> = {
  post_like: LIKES,
  post_favorite: LIKES,
  comment_like: LIKES,
  user_follow: { kind: "followed", route: "/messages/fans" },
  comment_back: COMMENTS,
  comment_post: COMMENTS,
};

export class Pushes {
  private readonly switches: Collection<{ readonly id: string; readonly config: PushSwitches }>;

  constructor(
    store: Store,
    private readonly accounts: Accounts,
    private readonly switchboard: Switchboard,
  ) {
    this.switches = store.collection("message_switches");
  }

  switchesOf(accountId: string): PushSwitches {
    return this.switches.get(accountId)?.config ?? {};
  }

  /**
   * Stores `config` as given, without merging in the former switches.
   */
  change(accountId: string, config: PushSwitches): void {
    this.switches.put({ id: accountId, config });
  }

  send(accountId: string, kind: PushKind, push: Push): void {
    if (this.switchesOf(accountId)[kind] === false) return;
    this.switchboard.tell(accountId, { type: "notification", in_background: true, ...push });
  }

  sendToAll(kind: PushKind, push: Push): void {
    for (const accountId of this.switchboard.present()) this.send(accountId, kind, push);
  }

  /**
   * Needs a kind listed in `NEWS` and a sender with a name; other notices cause no push.
   */
  sendNotice({ id, accountId, kind, fromAccountId = "", title, content }: Notice): void {
    const news = NEWS[kind];
    const name = this.accounts.get(fromAccountId)?.name;
    if (!news || !name) return;
    // The name already stands in the title. A follow, titled with the fan's name, keeps just
    // "关注了你", while a like gives "赞了你的作品：" and the post's title.
    const words = [title, content].filter((text) => text && text !== name);
    // Ids of likes and follows contain colons, which become "%3A" here.
    const route = `${news.route}?id=${encodeURIComponent(id)}`;
    this.send(accountId, news.kind, { title: name, body: words.join("："), route });
  }
}
