import { makeAutoObservable, observableRef, observableShallow } from "mobx";
import { ApiError } from "../../../api/ApiError";
import { openScript } from "../../../scripts/openScript";
import { scriptPage } from "../../../scripts/scriptPages";
import type { Basis, ScriptWork } from "../../../scripts/ScriptWork";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { type FailureText, message, type ScriptCreationMode } from "./assistantTexts";

/** Something that the assistant is writing. */
interface Task {
  readonly text: string;
  /** The episode whose scenes it writes. */
  readonly episodeId?: string;
  /** For one out of several. */
  readonly batch?: Batch;
}

export interface Batch {
  readonly done: number;
  readonly total: number;
}

/** A page that shows the script. */
export interface Watcher {
  showScenes(): void;
  switchScriptMode(mode: ScriptCreationMode): void;
}

/** What the assistant is writing in one script, and how its person learns what came of that. */
export class AssistantTasks {
  underWay: readonly Task[] = [];
  readonly watchers = new Set<Watcher>();

  constructor(readonly work: ScriptWork) {
    makeAutoObservable(this, { work: observableRef, underWay: observableShallow, watchers: false });
  }

  /**
   * Holds the script open until the answer is in it, and saves what came of it. `write` gives false where
   * nothing did, and the chat says why.
   */
  async run(
    task: Task,
    textOf: FailureText,
    write: (basis: Basis) => Promise<unknown>,
  ): Promise<void> {
    const basis = this.work.takeBasis();
    const held = openScript(this.work.script.id);
    const end = this.begin(task);
    let problem: string | undefined;
    let outcome = "已写好，点击查看";
    try {
      await this.meetServer();
      if ((await write(basis)) === false) outcome = this.work.messages.at(-1)!.content;
    } catch (failure) {
      problem = textOf(failure);
      this.work.say(message("error", problem));
    }
    end();
    this.work.release(basis);
    if (this.watchers.size === 0) this.tellAbsent(problem ?? outcome);
    else if (problem) CustomSnackBar.showCenterToast(problem);
    await this.work.sync();
    (await held).end();
  }

  /** Gives a function for the end of it. */
  begin(task: Task): () => void {
    this.underWay = [...this.underWay, task];
    return () => this.end(task);
  }

  note(text: string): void {
    this.work.say(message("system", text));
  }

  /** A chat that ends with such a note was cut off. */
  noteProgress(text: string): void {
    this.work.say(message("system", text, { isUnderWay: true }));
  }

  noteKept(): false {
    this.note("已保留现有内容，剧本没有改动");
    return false;
  }

  /** The assistant knows what the server has, and the person what other devices did. */
  private async meetServer(): Promise<void> {
    if (!(await this.work.sync())) throw new ApiError(this.work.problem || "剧本未能保存");
    await this.work.refresh();
  }

  private end(task: Task): void {
    this.underWay = this.underWay.filter((other) => other !== task);
  }

  private tellAbsent(outcome: string): void {
    const { id, title } = this.work.script;
    CustomSnackBar.showNotice(
      title || "剧本创作",
      outcome,
      () => void scriptPage.open({ scriptId: id }),
    );
  }
}
