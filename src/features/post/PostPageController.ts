/*
 * Holds the state behind a post's page: the post as shown and its comment thread, both tied to the
 * page's scope. The post is read from `shown`, so a refresh there also decides whether the thread
 * is available. The thread is built at once but opened only when the post counts as published.
 */
import { makeAutoObservable, when } from "mobx";
import { bestEffort } from "../../kernel/bestEffort";
import { Scope } from "../../kernel/Scope";
import { LONGEST_COMMENT_ON_PAGE } from "../../posts/comments/commentLimits";
import { CommentThreadController } from "../../posts/comments/CommentThreadController";
import { CIRCLE_WORDS, USUAL_WORDS } from "../../posts/comments/CommentWords";
import { PostCommentThreadRepository } from "../../posts/comments/PostCommentThreadRepository";
import { SOURCE } from "../../posts/marks/interactions";
import type { PostVisit } from "../../posts/openPost";
import { isPublished, type Post } from "../../posts/Post";
import { PostOnShow } from "../../posts/PostOnShow";
import { addUserViewRecord } from "../../posts/calls/viewRecords";

export class PostPageController {
  readonly scope = new Scope();
  readonly shown: PostOnShow;
  readonly #thread: CommentThreadController;

  constructor(
    readonly visit: PostVisit,
    onGone: () => void,
  ) {
    const { post, isPlain, comments } = visit;
    // The post and its thread must report the same source, so it is chosen once here.
    const source = isPlain ? SOURCE.elsewhere : SOURCE.circle;
    this.shown = new PostOnShow(post, { source, onGone });
    // The visit's comment options are spread first, so the length limit and the words set here win
    // over them.
    this.#thread = new CommentThreadController(
      new PostCommentThreadRepository(post, () => source),
      {
        ...comments,
        longest: LONGEST_COMMENT_ON_PAGE,
        words: isPlain ? USUAL_WORDS : CIRCLE_WORDS,
      },
    );
    makeAutoObservable(this, { shown: false, visit: false });
  }

  onOpen(): void {
    this.scope.add(() => this.shown.scope.end());
    this.scope.add(() => this.#thread.scope.end());
    this.shown.onOpen();
    // Runs at once for a published post, otherwise on the first change to published. Adding it to
    // the scope stops the wait when the page ends.
    this.scope.add(
      when(
        () => this.thread !== undefined,
        () => this.#thread.onOpen(),
      ),
    );
    const isFromCircle = !this.visit.isPlain;
    // `isFromCircle` comes after the spread so that it overrides the visit's own value.
    bestEffort(addUserViewRecord(this.post, { ...this.visit, isFromCircle }));
  }

  get post(): Post {
    return this.shown.post;
  }

  get thread(): CommentThreadController | undefined {
    return isPublished(this.post) ? this.#thread : undefined;
  }

  async refresh(): Promise<void> {
    // The thread is looked up as the refresh starts. If this refresh reveals that the post is
    // published, the `when` in `onOpen` opens the comments instead.
    await Promise.all([this.shown.refresh(), this.thread?.comments.refresh()]);
  }
}
