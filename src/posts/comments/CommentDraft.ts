import { makeAutoObservable, observableRef } from "mobx";
import { Broadcast } from "../../kernel/Broadcast";
import { type KeptRequestKey, RequestKey } from "../../kernel/RequestKey";
import { AT_TOP, CustomSnackBar } from "../../ui/CustomSnackBar";
import { tellFailure } from "../tellFailure";
import type { AnsweredComment, Comment } from "./Comment";
import { countCharacters } from "../../ui/format/countCharacters";

interface Thread {
  ensureSignedIn(): boolean;
  create(
    content: string,
    answered: AnsweredComment | undefined,
    once: string,
    onLost: () => void,
  ): Promise<Comment | undefined>;
  add(comment: Comment | undefined): void;
}

interface UnsentComment {
  readonly text: string;
  readonly answered?: AnsweredComment | undefined;
  /** A retry after a reload uses the same key, so that the comment is published only once. */
  readonly key: KeptRequestKey;
}

export class CommentDraft {
  /** Tells the input to take the focus. */
  readonly writing = new Broadcast<void>();
  text = "";
  /** The comment that the text replies to. Missing for a comment on the post itself. */
  answered: AnsweredComment | undefined = undefined;

  /** Whether the network has failed during the sending that is still under way. */
  isLost = false;

  private sending: Promise<boolean> | undefined = undefined;
  readonly #key = new RequestKey();
  readonly #thread: Thread;

  /** `longest` counts characters as a reader does: an emoji is one. */
  constructor(
    thread: Thread,
    readonly longest: number,
  ) {
    this.#thread = thread;
    makeAutoObservable<this, "sending">(
      this,
      { answered: observableRef, sending: observableRef },
      { autoBind: true },
    );
  }

  get isSending(): boolean {
    return this.sending !== undefined;
  }

  get excess(): number {
    const text = this.text.trim();
    return text.length <= this.longest ? 0 : Math.max(0, countCharacters(text) - this.longest);
  }

  get canSubmit(): boolean {
    return this.text.trim() !== "" && this.excess === 0 && !this.isSending;
  }

  get unsent(): UnsentComment | undefined {
    const { text, answered } = this;
    if (!text) return undefined;
    return { text, answered: answered && neededOf(answered), key: this.#key.kept };
  }

  resume({ text = "", answered, key = {} }: Partial<UnsentComment> = {}): void {
    this.text = text;
    this.answered = answered;
    this.#key.kept = key;
  }

  setText(text: string): void {
    this.text = text;
  }

  write(): void {
    if (this.#thread.ensureSignedIn()) this.writing.send();
  }

  answer(comment: Comment): void {
    if (!this.#thread.ensureSignedIn()) return;
    this.answered = comment;
    this.writing.send();
  }

  stopAnswering(): void {
    this.answered = undefined;
  }

  submit(): Promise<boolean> {
    if (this.sending) return this.sending;
    if (this.excess > 0) CustomSnackBar.showCenterToast(`评论不能超过${this.longest}个字`, AT_TOP);
    if (!this.canSubmit || !this.#thread.ensureSignedIn()) return Promise.resolve(false);
    this.sending = this.send(this.text.trim(), this.answered).finally(this.finish);
    return this.sending;
  }

  private async send(content: string, answered: AnsweredComment | undefined): Promise<boolean> {
    try {
      const once = this.#key.for([content, answered?.id]);
      this.#thread.add(await this.#thread.create(content, answered, once, this.noteLoss));
      this.finishWriting(content);
      CustomSnackBar.showCenterToast("评论已发布", { icon: "checkCircle" });
      return true;
    } catch (error) {
      tellFailure(error, "评论发布失败，请重试");
      return false;
    }
  }

  private noteLoss(): void {
    this.isLost = true;
  }

  private finish(): void {
    this.sending = undefined;
    this.isLost = false;
  }

  /** Clears the draft, unless the person has changed the text since the comment was sent. */
  private finishWriting(content: string): void {
    this.#key.renew();
    if (this.text.trim() === content) this.resume();
  }
}

function neededOf({ id, rootId, content, author, addressee }: AnsweredComment): AnsweredComment {
  return { id, rootId, content, author, addressee };
}
