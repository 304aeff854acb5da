import { autorun } from "mobx";
import { messageOf } from "../../api/ApiError";
import { session } from "../../api/Session";
import { OneAtATime } from "../../kernel/OneAtATime";
import type { Scope } from "../../kernel/Scope";
import { CustomSnackBar } from "../CustomSnackBar";

/** What a person is writing, as its page's controller has it. */
export interface Writing {
  readonly scope: Scope;
  /** All that would be missed, as plain data. */
  readonly written: unknown;
  /** Whether there is anything yet. */
  readonly isBegun: boolean;
  /** Why it makes no draft yet. A page that closes without a question saves it all the same. */
  readonly obstacle?: string | undefined;
  /** Has a reload open the page with what is written. Called again whenever that changes. */
  keep(): void;
  /** Puts it where its owner finds it again, and gives what to tell them. */
  save(owner: string | undefined): Promise<string>;
}

/** Often enough for whoever types, and seldom enough for the browser. */
const KEEP_AFTER_MS = 300;

/**
 * The life of something written: kept for a reload, offered as a draft on leaving (`useDraftOffer`), saved
 * when its page closes without a question, and gone once it is handed over.
 */
export class DraftKeeper {
  readonly #writing: Writing;
  readonly #problem: string;
  readonly #handingOver = new OneAtATime();
  /** As it was when its writer last said what is to become of it. */
  #settled: string | undefined;

  /** `problem` says what failed when saving does. */
  constructor(writing: Writing, problem = "保存草稿失败") {
    this.#writing = writing;
    this.#problem = problem;
  }

  /** To be called when the page opens. */
  begin(): void {
    const { scope } = this.#writing;
    const owner = session.currentUser?.id;
    scope.add(autorun(() => this.#writing.keep(), { delay: KEEP_AFTER_MS }));
    scope.add(() => {
      // A login or a link may close the page without a question.
      if (this.#writing.isBegun && this.#settled !== this.#text) void this.save(owner);
    });
  }

  get isBegun(): boolean {
    return this.#writing.isBegun;
  }

  get obstacle(): string | undefined {
    return this.#writing.obstacle;
  }

  /** Nothing can be changed meanwhile, and nobody may leave. */
  get isHandingOver(): boolean {
    return this.#handingOver.isBusy;
  }

  /** Tells whether it is saved; if not, it has said why. */
  async save(owner = session.currentUser?.id): Promise<boolean> {
    try {
      const told = await this.#writing.save(owner);
      this.settle();
      CustomSnackBar.showCenterToast(told);
      return true;
    } catch (error) {
      CustomSnackBar.showCenterToast(`${this.#problem}：${messageOf(error)}`);
      return false;
    }
  }

  /** Has `send` give the work to whoever goes on with it. Tells whether it did, and not a tap before. */
  async handOver(send: () => Promise<void>): Promise<boolean> {
    const isDone = await this.#handingOver.run(async () => {
      await send();
      this.settle();
      return true;
    });
    return isDone ?? false;
  }

  /** There is nothing to save any more, unless the person writes on. */
  settle(): void {
    this.#settled = this.#text;
  }

  get #text(): string {
    return JSON.stringify(this.#writing.written);
  }
}
