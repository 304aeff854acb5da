import { makeAutoObservable, reaction } from "mobx";
import { messageOf } from "../../api/ApiError";
import { PagedList } from "../../kernel/PagedList";
import { Scope } from "../../kernel/Scope";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { ensureAuthenticated } from "../ensureAuthenticated";
import type { Comment } from "./Comment";
import type { CommentPage } from "./commentApi";
import { CommentDraft } from "./CommentDraft";
import { CommentReplies } from "./CommentReplies";
import type { CommentRepository } from "./PostCommentThreadRepository";

/** Stands at the top, because a message leads there. */
export interface PinnedComment {
  /** The head of its thread. */
  readonly rootId: string;
  /** The reply that is meant, if it isn't the head itself. */
  readonly replyId?: string | undefined;
  /** The head with its replies, as the message had it: the server may have it far down. */
  readonly root?: Comment | undefined;
}

interface Options {
  pinned?: PinnedComment | undefined;
  /** A comment to find and point out, where it stands. */
  highlightedId?: string | undefined;
  longest?: number;
}

/** As many characters as the server takes. */
const LONGEST = 2000;
/** How far down the thread a highlighted comment is looked for. */
const MOST_PAGES = 40;

/** The comments under a post, and what the person does there. */
export class CommentThreadController {
  readonly scope = new Scope();
  readonly draft: CommentDraft;
  /** The heads of all threads, the newest first. */
  readonly comments = new PagedList<Comment>((page) => this.load(page));
  /** Replies included; unknown before the first answer. */
  total: number | undefined = undefined;
  /** To be pointed out as soon as its row is there. */
  highlightedId: string | undefined;

  private lastLoad = 0;
  private readonly replies = new Map<string, CommentReplies>();
  private readonly pinned: PinnedComment | undefined;

  constructor(
    private readonly repository: CommentRepository,
    { pinned, highlightedId, longest = LONGEST }: Options = {},
  ) {
    this.draft = new CommentDraft(this, longest);
    this.pinned = pinned;
    this.highlightedId = highlightedId ?? pinned?.replyId ?? pinned?.rootId;
    makeAutoObservable<this, "lastLoad" | "replies" | "pinned" | "repository">(this, {
      scope: false,
      draft: false,
      comments: false,
      repliesOf: false,
      lastLoad: false,
      replies: false,
      pinned: false,
      repository: false,
    });
  }

  /** Loads the comments, and again for whoever signs in. */
  onOpen(): void {
    const reload = () => void this.comments.refresh();
    this.scope.add(reaction(() => this.repository.visitorId, reload));
    void this.comments.refresh().then(() => this.findHighlighted());
  }

  get isGuest(): boolean {
    return this.repository.visitorId === undefined;
  }

  /** Asks a guest to log in. */
  ensureSignedIn(): boolean {
    return !this.isGuest || ensureAuthenticated();
  }

  isOwn({ author }: Comment): boolean {
    return author.id === this.repository.visitorId;
  }

  repliesOf(root: Comment): CommentReplies {
    const known = this.replies.get(root.id);
    if (known) return known;
    const load = (page: number) => this.repository.loadReplies(root.id, page);
    const replies = new CommentReplies(root, load, this.pinned?.replyId);
    this.replies.set(root.id, replies);
    return replies;
  }

  finishHighlight(): void {
    this.highlightedId = undefined;
  }

  async like(comment: Comment): Promise<void> {
    if (!this.ensureSignedIn()) return;
    try {
      await this.repository.like(comment);
    } catch (error) {
      CustomSnackBar.showCenterToast(messageOf(error));
    }
  }

  async delete(comment: Comment): Promise<void> {
    try {
      await this.repository.delete(comment);
      this.takeAway(comment);
      CustomSnackBar.showCenterToast("评论已删除", { icon: "checkCircle" });
    } catch (error) {
      CustomSnackBar.showCenterToast(messageOf(error));
    }
  }

  /** Sends a comment. Whoever adds to one of their own goes on speaking to the other person. */
  create(content: string, answered: Comment | undefined, once: string): Promise<Comment> {
    const root = answered && this.rootOf(answered);
    const present = [answered?.author.id, answered?.addressee?.id, root?.author.id];
    const toUserId = present.find((id) => id && id !== this.repository.visitorId);
    return this.repository.create({ content, answered, toUserId }, once);
  }

  /** Shows what was just written. */
  add(comment: Comment): void {
    this.total = (this.total ?? 0) + 1;
    this.highlightedId = comment.id;
    if (!comment.rootId) return this.comments.insert(comment);
    const root = this.rootOf(comment);
    if (root) this.repliesOf(root).add(comment);
  }

  /** The head of a thread leaves a mark in its place as long as there are replies. */
  private takeAway({ id, rootId }: Comment): void {
    this.total = Math.max(0, (this.total ?? 0) - 1);
    if (this.draft.answered?.id === id) this.draft.stopAnswering();
    if (rootId) return this.replies.get(rootId)?.remove(id);
    if (!this.replies.get(id)?.count) return this.comments.remove(id);
    this.comments.update(id, (comment) => ({ ...comment, isDeleted: true, content: "" }));
  }

  private rootOf({ rootId }: Comment): Comment | undefined {
    return this.comments.items.find(({ id }) => id === rootId);
  }

  private async load(page: number): Promise<CommentPage> {
    const load = ++this.lastLoad;
    const answer = await this.repository.load(page);
    if (load === this.lastLoad) this.learn(answer, page);
    return page === 1 ? { ...answer, items: this.pinnedFirst(answer.items) } : answer;
  }

  private learn({ total }: CommentPage, page: number): void {
    this.total = total;
    if (page === 1) this.replies.clear();
  }

  private pinnedFirst(comments: readonly Comment[]): readonly Comment[] {
    const { rootId, root } = this.pinned ?? {};
    const loaded = comments.find(({ id }) => id === rootId);
    const pinned = loaded && root ? { ...loaded, replies: root.replies } : (loaded ?? root);
    return pinned ? [pinned, ...comments.filter((comment) => comment !== loaded)] : comments;
  }

  /** It may be far down the thread, or a reply. */
  private async findHighlighted(): Promise<void> {
    const { comments, scope } = this;
    const { rootId = this.highlightedId, replyId } = this.pinned ?? {};
    if (!rootId) return;
    const find = () => comments.items.find(({ id }) => id === rootId);
    for (let page = 1; page < MOST_PAGES && !find(); page++) {
      if (scope.ended || !comments.canLoadMore) return;
      await comments.loadMore();
    }
    const root = find();
    const replies = root && replyId ? this.repliesOf(root) : undefined;
    if (replies && !replies.shown.some(({ id }) => id === replyId)) await replies.showMore();
  }
}
