import { session } from "../../api/Session";
import { makeAutoObservable, reaction } from "mobx";
import { bestEffort } from "../../kernel/bestEffort";
import type { Decision } from "../../kernel/Decision";
import { MOST_PAGES_SOUGHT, PagedList } from "../../kernel/PagedList";
import { Scope } from "../../kernel/Scope";
import { Unsent } from "../../saved/Unsent";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { lostPeople } from "../people/lostPeople";
import { tellFailure } from "../tellFailure";
import type { AnsweredComment, Comment } from "./Comment";
import type { CommentPage } from "./commentApi";
import { LONGEST_COMMENT } from "./commentLimits";
import { CommentDraft } from "./CommentDraft";
import { CommentReplies } from "./CommentReplies";
import { type CommentWords, USUAL_WORDS } from "./CommentWords";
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
  words?: CommentWords;
}

/** The comments under a post, and what the person does there. */
export class CommentThreadController {
  readonly scope = new Scope();
  readonly draft: CommentDraft;
  readonly words: CommentWords;
  /** The heads of all threads, the newest first. */
  readonly comments = new PagedList<Comment>((page) => this.load(page));
  /** Replies included; unknown before the first answer. */
  total: number | undefined = undefined;
  /** The comment that is being pointed out. */
  highlightedId: string | undefined = undefined;

  #pinned: PinnedComment | undefined;
  readonly #soughtId: string | undefined;
  #lastLoad = 0;
  readonly #replies = new Map<string, CommentReplies>();
  readonly #repository: CommentRepository;
  readonly #unsent: Unsent;

  constructor(
    repository: CommentRepository,
    { pinned, highlightedId, longest = LONGEST_COMMENT, words = USUAL_WORDS }: Options = {},
  ) {
    this.#repository = repository;
    this.#pinned = pinned;
    this.draft = new CommentDraft(this, longest);
    this.words = words;
    this.#soughtId = highlightedId;
    makeAutoObservable(this, { words: false });
    this.#unsent = new Unsent(() => `comment/${repository.postId}`, this.draft);
  }

  /** Loads the comments, and again for whoever signs in or has blocked somebody. */
  onOpen(): void {
    const refresh = () => void this.comments.refresh();
    this.scope.add(reaction(() => this.#repository.visitorId, refresh));
    this.scope.add(lostPeople.listen(refresh));
    this.scope.add(this.#unsent.keep());
    bestEffort(this.checkAnswered());
    bestEffort(this.comments.refresh().then(() => this.pointOut()));
  }

  get isGuest(): boolean {
    return this.#repository.visitorId === undefined;
  }

  /** Asks a guest to log in. */
  ensureSignedIn(): boolean {
    return !this.isGuest || session.requireLogin();
  }

  isOwn({ author }: Comment): boolean {
    return author.id === this.#repository.visitorId;
  }

  repliesOf(root: Comment): CommentReplies {
    const known = this.#replies.get(root.id);
    if (known) return known;
    const load = (page: number) => this.#repository.loadReplies(root.id, page);
    const replies = new CommentReplies(root, load, this.#pinned?.replyId);
    this.#replies.set(root.id, replies);
    return replies;
  }

  finishHighlight(): void {
    this.highlightedId = undefined;
  }

  async like(comment: Comment): Promise<void> {
    if (!this.ensureSignedIn()) return;
    await this.#repository.like(comment);
  }

  async delete(comment: Comment, once: Decision): Promise<void> {
    try {
      await this.#repository.delete(comment, once);
      this.takeAway(comment);
      CustomSnackBar.showCenterToast("评论已删除", { icon: "checkCircle" });
    } catch (error) {
      tellFailure(error, this.words.deleteFailed);
    }
  }

  /** Sends a comment. Whoever adds to one of their own goes on speaking to the other person. */
  create(
    content: string,
    answered: AnsweredComment | undefined,
    once: string,
    onLost: () => void,
  ): Promise<Comment> {
    const root = answered && this.rootOf(answered);
    const present = [answered?.author.id, answered?.addressee?.id, root?.author.id];
    const toUserId = present.find((id) => id && id !== this.#repository.visitorId);
    return this.#repository.create({ content, answered, toUserId }, once, onLost);
  }

  /** Shows what was just written. */
  add(comment: Comment): void {
    this.highlightedId = comment.id;
    // While nobody knows how many there are, one more says nothing.
    if (this.total === undefined) void this.comments.refresh();
    else this.count(this.total + 1);
    if (!comment.rootId) return this.comments.insert(comment);
    const root = this.rootOf(comment);
    if (root) this.repliesOf(root).add(comment);
  }

  /** The head of a thread leaves a mark in its place as long as there are replies. */
  private takeAway({ id, rootId }: Comment): void {
    if (this.total) this.count(this.total - 1);
    if (this.draft.answered?.id === id) this.draft.stopAnswering();
    // If a message had brought the comment along, its copy is forgotten: the next load would show it again.
    if ([this.#pinned?.rootId, this.#pinned?.replyId].includes(id)) this.#pinned = undefined;
    if (rootId) return this.#replies.get(rootId)?.remove(id);
    if (!this.#replies.get(id)?.count) return this.comments.remove(id);
    this.comments.update(id, (comment) => ({ ...comment, isDeleted: true, content: "" }));
  }

  private rootOf({ rootId }: AnsweredComment): Comment | undefined {
    return this.comments.items.find(({ id }) => id === rootId);
  }

  private async load(page: number): Promise<CommentPage> {
    const load = ++this.#lastLoad;
    const answer = await this.#repository.load(page);
    if (load === this.#lastLoad) this.learn(answer, page);
    return page === 1 ? { ...answer, items: this.pinnedFirst(answer) } : answer;
  }

  private count(total: number): void {
    this.total = total;
    this.#repository.learnTotal?.(total);
  }

  private learn({ total }: CommentPage, page: number): void {
    this.count(total);
    if (page === 1) this.#replies.clear();
  }

  private pinnedFirst({ items, hasMore }: CommentPage): readonly Comment[] {
    const { rootId, root } = this.#pinned ?? {};
    const loaded = items.find(({ id }) => id === rootId);
    // A comment that isn't on the first page may be on a later one. Without further pages it was deleted.
    if (!loaded) return root && hasMore ? [root, ...items] : items;
    const pinned = root ? { ...loaded, replies: root.replies } : loaded;
    return [pinned, ...items.filter((comment) => comment !== loaded)];
  }

  /** Makes a kept answer a comment on the post if the comment that it replies to was deleted meanwhile. */
  private async checkAnswered(): Promise<void> {
    const { answered } = this.draft;
    if (answered && !(await this.isThere(answered)) && this.draft.answered === answered)
      this.draft.stopAnswering();
  }

  private async isThere({ id, rootId }: AnsweredComment): Promise<boolean> {
    for (let page = 1; page <= MOST_PAGES_SOUGHT; page++) {
      const { items, hasMore } = await (rootId
        ? this.#repository.loadReplies(rootId, page)
        : this.#repository.load(page));
      const found = items.find((comment) => comment.id === id);
      if (found || !hasMore) return found?.isDeleted === false;
    }
    return true;
  }

  /** Leads to the comment that is meant. Whoever looks in vain finds the thread at its top. */
  private async pointOut(): Promise<void> {
    const pinned = this.#pinned;
    const meantId = pinned?.replyId ?? pinned?.rootId ?? this.#soughtId;
    if (!meantId) return;
    const head =
      (await this.lookFor(pinned?.rootId ?? meantId, this.comments)) ??
      (pinned ? undefined : await this.findThreadOf(meantId));
    if (!head) return;
    if (pinned) this.comments.insert(head);
    const isThere = meantId === head.id || (await this.showReply(meantId, this.repliesOf(head)));
    this.highlightedId = isThere ? meantId : head.id;
  }

  /** A link may name a reply without its thread. Then those in sight are looked through. */
  private async findThreadOf(replyId: string): Promise<Comment | undefined> {
    let pagesLeft = MOST_PAGES_SOUGHT;
    for (const head of this.comments.items.filter(({ replyCount }) => replyCount > 0))
      for (let page = 1, hasMore = true; hasMore; page++) {
        if (pagesLeft-- === 0 || this.scope.ended) return undefined;
        const replies = await this.#repository.loadReplies(head.id, page);
        if (replies.items.some(({ id }) => id === replyId)) return head;
        hasMore = replies.hasMore;
      }
    return undefined;
  }

  private async showReply(id: string, replies: CommentReplies): Promise<boolean> {
    if (replies.shown.some((reply) => reply.id === id)) return true;
    await replies.showMore();
    return (await this.lookFor(id, replies.list)) !== undefined;
  }

  private lookFor(id: string, list: PagedList<Comment>): Promise<Comment | undefined> {
    return list.seek((comment) => comment.id === id, this.scope.signal);
  }
}
