import { makeAutoObservable } from "mobx";
import type { MessageApiRecord } from "../../api/MessageApiRecord";
import { OneAtATime } from "../../kernel/OneAtATime";
import { RequestKey } from "../../kernel/RequestKey";
import { createComment } from "../../posts/comments/commentApi";
import { SOURCE } from "../../posts/marks/interactions";
import { tellFailure } from "../../posts/tellFailure";
import { AnalyticsContentInteraction } from "../../services/analytics/AnalyticsContentInteraction";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { readCommentContext } from "./readCommentContext";

/** An answer to a comment, written where the news of it stands. */
export class ReplyDraft {
  text = "";

  readonly #notice: MessageApiRecord;
  readonly #sending = new OneAtATime();
  readonly #key = new RequestKey();

  constructor(notice: MessageApiRecord) {
    this.#notice = notice;
    makeAutoObservable(this);
  }

  setText(text: string): void {
    this.text = text;
  }

  get isSending(): boolean {
    return this.#sending.isBusy;
  }

  /** Tells whether the reply is out. */
  async send(): Promise<boolean> {
    const text = this.text.trim();
    if (!text) return false;
    return (await this.#sending.run(() => this.trySending(text))) ?? false;
  }

  private async trySending(text: string): Promise<boolean> {
    try {
      await this.create(text, this.#key.for(text));
      CustomSnackBar.showCenterToast("回复成功");
      return true;
    } catch (error) {
      tellFailure(error, "回复失败，请稍后重试");
      return false;
    }
  }

  private create(content: string, once: string) {
    const { postId, commentId, userId } = this.#notice;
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
