import { makeAutoObservable, observableRef, observableShallow } from "mobx";
import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import { appLifecycle } from "../../../platform/appLifecycle";
import { openScript } from "../../../scripts/openScript";
import { scriptPage } from "../../../scripts/scriptPages";
import type { Basis, ScriptWork } from "../../../scripts/ScriptWork";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { type FailureText, isDeclined, message } from "./assistantTexts";

interface Task {
  readonly text: string;
  readonly episodeId?: string;
  readonly batch?: Batch;
}

export interface Batch {
  readonly done: number;
  readonly total: number;
}

/** "kept" means that the person refused to have parts replaced. */
export type Outcome = "written" | "partly" | "unchanged" | "kept" | "failed";

/** An open page with the script's chat. */
export interface Watcher {
  showScenes(): void;
}

export class AssistantTasks {
  underWay: readonly Task[] = [];
  readonly watchers = new Set<Watcher>();

  constructor(readonly work: ScriptWork) {
    makeAutoObservable(this, { work: observableRef, underWay: observableShallow, watchers: false });
  }

  /** Runs a task for the message `askedId`, and saves what it has written, even if the page closes. */
  async run(
    askedId: string,
    task: Task,
    textOf: FailureText,
    write: (basis: Basis) => Promise<Outcome>,
  ): Promise<Outcome> {
    const basis = this.work.takeBasis();
    const held = openScript(this.work.script.id);
    const end = this.begin(task);
    let outcome: Outcome = "failed";
    try {
      // The server needs the script to change it. If it refuses a part, the others are enough.
      await this.work.sync();
      await this.work.refresh();
      // Undoing must keep what other devices have written until now.
      basis.former = this.work.script;
      outcome = await write(basis);
    } catch (failure) {
      const text = textOf(failure);
      if (task.episodeId || !isDeclined(failure)) this.sayFailed(text);
      else outcome = this.decline(text);
    }
    if (outcome === "written" || outcome === "partly") this.work.noteChange(basis, askedId);
    end();
    this.work.release(basis);
    this.tell(outcome);
    await this.work.sync();
    (await held).end();
    return outcome;
  }

  begin(task: Task): () => void {
    this.underWay = [...this.underWay, task];
    return () => this.end(task);
  }

  note(text: string): void {
    if (this.underWay.length > 1) this.noteProgress(text);
    else this.work.say(message("system", text));
  }

  /** Adds a note of progress to the chat, unless the chat already ends with it, as after a reload. */
  noteProgress(text: string): void {
    if (this.work.messages.at(-1)?.content === text) return;
    this.work.say(message("system", text, { isUnderWay: true }));
  }

  /** While the browser unloads the app, it cancels calls, which doesn't count as a failure. */
  sayFailed(text: string, about?: { isUnderWay: boolean }): void {
    if (appLifecycle.state !== "detached") this.work.say(message("error", text, about));
  }

  noteKept(): "kept" {
    // Doesn't use `note`, which would mark the request as unfinished while another task is under way.
    this.work.say(message("system", "已保留现有内容，剧本没有改动"));
    return "kept";
  }

  noteUnchanged(text: string): "unchanged" {
    this.note(text);
    return "unchanged";
  }

  /**
   * Tells whether the script may become `next`. Asks the person if it would lose more than they have `agreed`
   * to. To be called before the server writes, since some servers replace the old parts at once.
   */
  async mayReplace(
    next: (script: ScriptModel) => ScriptModel,
    agreed: Set<string>,
  ): Promise<boolean> {
    while (true) {
      const { size } = agreed;
      if (!(await this.work.gate.opensFor(next, agreed))) return false;
      if (agreed.size === size) return true;
      await this.work.refresh();
    }
  }

  private end(task: Task): void {
    this.underWay = this.underWay.filter((other) => other !== task);
  }

  /** Shows the server's refusal as a normal answer. An error would offer a retry, which can't help here. */
  private decline(text: string): "unchanged" {
    this.work.say(message("assistant", text));
    return "unchanged";
  }

  /** While a page with the chat is open, only a failure is told here, since the chat tells the rest. */
  private tell(outcome: Outcome): void {
    const { id, title } = this.work.script;
    const text = this.work.messages.at(-1)!.content;
    const isFailed = outcome === "failed";
    if (this.watchers.size > 0) {
      if (isFailed) CustomSnackBar.showCenterToast(text);
      return;
    }
    if (this.underWay.length > 0 && !isFailed) return;
    CustomSnackBar.showNotice(
      title || "剧本创作",
      outcome === "written" ? "已写好，点击查看" : text,
      () => void scriptPage.open({ scriptId: id }),
    );
  }
}
