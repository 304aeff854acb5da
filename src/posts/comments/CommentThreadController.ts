/*
 * Runs the comment thread of one post: it loads the top-level comments page by page, keeps a reply
 * list for each thread that is asked for, and applies new and deleted comments to what is already
 * loaded. Pages come from the repository through load(), which also records the total and puts a
 * pinned comment first. onOpen() has to run first, as it starts the watchers, which belong to the
 * scope, and the first load, after which a linked comment is looked for. Sending and showing are
 * separate steps: create() only asks the repository, and add() puts the result into the lists.
 */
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

/** A comment that is shown at the top, because a message or a link leads to it. */
export interface PinnedComment {
  readonly rootId: string;
  /** The id of the reply to highlight. Missing if the top-level comment itself is meant. */
  readonly replyId?: string | undefined;
  /**
   * A copy of the thread's top comment, which can be shown while the loaded page doesn't contain
   * it. Without it, the thread has to be found by pointOut().
   */
  readonly root?: Comment | undefined;
}

interface Options {
  pinned?: PinnedComment | undefined;
  /** The id of a comment to find and highlight in its usual place. */
  highlightedId?: string | undefined;
  longest?: number;
  words?: CommentWords;
}

export class CommentThreadController {
  readonly scope = new Scope();
  readonly draft: CommentDraft;
  readonly words: CommentWords;
  /** The top-level comments, the newest first. A pinned one may stand above them. */
  readonly comments = new PagedList<Comment>((page) => this.load(page));
  total: number | undefined = undefined;
  highlightedId: string | undefined = undefined;

  #pinned: PinnedComment | undefined;
  readonly #soughtId: string | undefined;
  /**
   * The number of the latest request for top-level comments. An answer to an earlier request must
   * not change the total or drop the reply lists.
   */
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
    // MobX can't see the # fields, so a change of #pinned or #replies alone doesn't redraw
    // anything.
    makeAutoObservable(this, { words: false });
    this.#unsent = new Unsent(() => `comment/${repository.postId}`, this.draft);
  }

  onOpen(): void {
    const refresh = () => void this.comments.refresh();
    // A reaction doesn't run at its start, only when the visitor changes, so the first load is
    // requested separately below.
    this.scope.add(reaction(() => this.#repository.visitorId, refresh));
    this.scope.add(lostPeople.listen(refresh));
    this.scope.add(this.#unsent.keep());
    bestEffort(this.checkAnswered());
    // Waits for the first page, since the search for a linked comment begins with what is loaded.
    bestEffort(this.comments.refresh().then(() => this.pointOut()));
  }

  get isGuest(): boolean {
    return this.#repository.visitorId === undefined;
  }

  ensureSignedIn(): boolean {
    return !this.isGuest || session.requireLogin();
  }

  isOwn({ author }: Comment): boolean {
    return this.#repository.isVisitor(author.id);
  }

  /**
   * Gives the same list for a thread until a new first page clears the map, so that replies loaded
   * or added earlier aren't lost between two calls.
   */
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

  /**
   * The comment leaves the list only after the repository has deleted it. If that fails, the list
   * stays as it was and the failure is told.
   */
  async delete(comment: Comment, once: Decision): Promise<void> {
    try {
      await this.#repository.delete(comment, once);
      this.takeAway(comment);
      CustomSnackBar.showCenterToast("评论已删除", { icon: "checkCircle" });
    } catch (error) {
      tellFailure(error, this.words.deleteFailed);
    }
  }

  /**
   * Chooses whom the comment is addressed to: the first of the answered author, that comment's
   * addressee and the thread's author who isn't the visitor. If visitor V answers an own reply to
   * B in a thread by C, the candidates are V, B, C, and B is chosen. If all are V, nobody is.
   */
  create(
    content: string,
    answered: AnsweredComment | undefined,
    once: string,
    onLost: () => void,
  ): Promise<Comment | undefined> {
    const root = answered && this.rootOf(answered);
    const present = [answered?.author.id, answered?.addressee?.id, root?.author.id];
    const toUserId = present.find((id) => id && !this.#repository.isVisitor(id));
    return this.#repository.create({ content, answered, toUserId }, once, onLost);
  }

  /**
   * Undefined stands for a published comment whose id is unknown, so it can be shown only by
   * loading the comments again.
   */
  add(comment: Comment | undefined): void {
    if (!comment) return void this.comments.refresh();
    this.highlightedId = comment.id;
    // An unknown total can't be raised by one, so the comments are loaded anew.
    if (this.total === undefined) void this.comments.refresh();
    else this.count(this.total + 1);
    if (!comment.rootId) return this.comments.insert(comment);
    const root = this.rootOf(comment);
    // A reply to a thread that isn't loaded has no list to go into and is left out here.
    if (root) this.repliesOf(root).add(comment);
  }

  private takeAway({ id, rootId }: Comment): void {
    // Skips an unknown total and also 0, so the count can't fall below zero.
    if (this.total) this.count(this.total - 1);
    if (this.draft.answered?.id === id) this.draft.stopAnswering();
    // Unpins a deleted comment, since the next load might show it again.
    if ([this.#pinned?.rootId, this.#pinned?.replyId].includes(id)) this.#pinned = undefined;
    if (rootId) return this.#replies.get(rootId)?.remove(id);
    // A top-level comment with known replies stays as an emptied entry, because its replies hang
    // on it. With a count of 2 it is blanked; with 0, or if no reply list was ever made for it, it
    // is removed.
    if (!this.#replies.get(id)?.count) return this.comments.remove(id);
    this.comments.update(id, (comment) => ({ ...comment, isDeleted: true, content: "" }));
  }

  private rootOf({ rootId }: AnsweredComment): Comment | undefined {
    return this.comments.items.find(({ id }) => id === rootId);
  }

  private async load(page: number): Promise<CommentPage> {
    const load = ++this.#lastLoad;
    const answer = await this.#repository.load(page);
    // Pages can be answered out of order. If request 2 starts before request 1 is answered, the
    // answer to 1 is still returned to its caller, but the total isn't taken from it.
    if (load === this.#lastLoad) this.learn(answer, page);
    return page === 1 ? { ...answer, items: this.pinnedFirst(answer) } : answer;
  }

  private count(total: number): void {
    this.total = total;
    this.#repository.learnTotal?.(total);
  }

  private learn({ total }: CommentPage, page: number): void {
    this.count(total);
    // A new first page brings new comment objects, so the reply lists made for the former ones are
    // dropped. Later pages only add threads and leave the lists alone.
    if (page === 1) this.#replies.clear();
  }

  /**
   * Moves the pinned thread to the top without showing it twice: with b pinned, a, b, c becomes b,
   * a, c.
   */
  private pinnedFirst({ items, hasMore }: CommentPage): readonly Comment[] {
    const { rootId, root } = this.#pinned ?? {};
    const loaded = items.find(({ id }) => id === rootId);
    // The pinned comment may be on a later page. If there is no later page, it is gone.
    if (!loaded) return root && hasMore ? [root, ...items] : items;
    // Text and likes come from the fresh copy, but the replies from the pinned one, since the
    // loaded copy may lack the reply that is meant.
    const pinned = root ? { ...loaded, replies: root.replies } : loaded;
    return [pinned, ...items.filter((comment) => comment !== loaded)];
  }

  /** Turns an unsent reply into a comment on the post if the answered comment is gone by now. */
  private async checkAnswered(): Promise<void> {
    const { answered } = this.draft;
    // The draft is compared again after the wait, since another comment may have been chosen
    // meanwhile, and that choice must stay.
    if (answered && !(await this.isThere(answered)) && this.draft.answered === answered)
      this.draft.stopAnswering();
  }

  /**
   * Looks through the thread's replies for a reply, and through the post's comments otherwise. A
   * comment that is found but marked as deleted counts as gone.
   */
  private async isThere({ id, rootId }: AnsweredComment): Promise<boolean> {
    for (let page = 1; page <= MOST_PAGES_SOUGHT; page++) {
      const { items, hasMore } = await (rootId
        ? this.#repository.loadReplies(rootId, page)
        : this.#repository.load(page));
      const found = items.find((comment) => comment.id === id);
      if (found || !hasMore) return found?.isDeleted === false;
    }
    // The search ended before the last page, so nothing proves that the comment is gone, and the
    // draft keeps its answer.
    return true;
  }

  /**
   * Finds the thread first and then the reply in it. If the link names only reply r5 of thread c2,
   * no top-level comment matches, findThreadOf() gives c2, and r5 is highlighted. If the reply
   * can't be shown, c2 is highlighted instead.
   */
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

  /** Searches the loaded threads for a reply, since a link may name a reply without its thread. */
  private async findThreadOf(replyId: string): Promise<Comment | undefined> {
    // One allowance for all threads together: a thread with three pages of replies uses up three.
    // It is checked before each request, so no more than MOST_PAGES_SOUGHT are sent.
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

  /**
   * Asks for more replies only if the wanted one isn't on the screen yet.
   */
  private async showReply(id: string, replies: CommentReplies): Promise<boolean> {
    if (replies.shown.some((reply) => reply.id === id)) return true;
    await replies.showMore();
    return (await this.lookFor(id, replies.list)) !== undefined;
  }

  private lookFor(id: string, list: PagedList<Comment>): Promise<Comment | undefined> {
    return list.seek((comment) => comment.id === id, this.scope.signal);
  }
}
