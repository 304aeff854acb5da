/*
 * Holds the text of an answer to one notice, keeps it while unsent, and publishes it as a comment.
 * `send` checks the text and lets one attempt run at a time; `trySending` reports the outcome and
 * `create` builds the request. `unsent` and `resume` are a pair: what the first gives, the second
 * can put back, so text and request key travel together.
 */
import { makeAutoObservable } from "mobx";
import type { MessageApiRecord } from "../../api/MessageApiRecord";
import { OneAtATime } from "../../kernel/OneAtATime";
import { type KeptRequestKey, RequestKey } from "../../kernel/RequestKey";
import { Scope } from "../../kernel/Scope";
import { createComment } from "../../posts/comments/commentApi";
import { SOURCE } from "../../posts/marks/interactions";
import { tellFailure } from "../../posts/tellFailure";
import { Unsent } from "../../saved/Unsent";
import { AnalyticsContentInteraction } from "../../services/analytics/AnalyticsContentInteraction";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { readCommentContext } from "./readCommentContext";

interface UnsentReply {
  readonly text: string;
  /** A retry with the same key doesn't publish the reply twice. */
  readonly key: KeptRequestKey;
}

export class ReplyDraft {
  readonly scope = new Scope();
  readonly isKept = true;
  text = "";

  readonly #notice: MessageApiRecord;
  readonly #sending = new OneAtATime();
  readonly #key = new RequestKey();
  readonly #unsent: Unsent;

  constructor(notice: MessageApiRecord) {
    this.#notice = notice;
    makeAutoObservable(this);
    // The key holds the id of the comment being answered, so drafts for different comments don't
    // mix.
    this.#unsent = new Unsent(() => `answer/${notice.commentId}`, this);
  }

  onOpen(): void {
    this.scope.add(this.#unsent.keep());
  }

  /**
   * Empty text means there is nothing to keep. Text of mere spaces is kept, although `send` would
   * refuse it.
   */
  get unsent(): UnsentReply | undefined {
    return this.text ? { text: this.text, key: this.#key.kept } : undefined;
  }

  /**
   * Called without arguments it empties the draft. A kept draft that lacks its text or key gets
   * the empty default for that part.
   */
  resume({ text = "", key = {} }: Partial<UnsentReply> = {}): void {
    this.text = text;
    this.#key.kept = key;
  }

  setText(text: string): void {
    this.text = text;
  }

  get isSending(): boolean {
    return this.#sending.isBusy;
  }

  async send(): Promise<boolean> {
    const text = this.text.trim();
    if (!text) return false;
    // If `run` yields no result, the answer counts as not sent.
    return (await this.#sending.run(() => this.trySending(text))) ?? false;
  }

  private async trySending(text: string): Promise<boolean> {
    try {
      // The key is asked for with the trimmed text, the same text that is published. After a
      // failure neither text nor key is cleared, so the person can send again; after success
      // `resume` drops both, and the next answer starts afresh.
      await this.create(text, this.#key.for(text));
      this.resume();
      CustomSnackBar.showCenterToast("回复成功");
      return true;
    } catch (error) {
      tellFailure(error, "回复失败，请稍后重试");
      return false;
    }
  }

  private create(content: string, once: string) {
    const { postId, commentId, userId } = this.#notice;
    // The notice tells who is answered and where; the context adds the thread's root and the
    // post's author.
    const { rootId, postUserId } = readCommentContext(this.#notice);
    return createComment(
      {
        postId,
        postUserId,
        content,
        answered: { id: commentId, rootId },
        toUserId: userId,
        source: SOURCE.elsewhere,
      },
      AnalyticsContentInteraction.forComment({ postId, contentType: "" }),
      once,
    );
  }
}
