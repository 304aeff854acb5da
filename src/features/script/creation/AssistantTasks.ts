import { makeAutoObservable, observableRef, observableShallow } from "mobx";
import { ApiError } from "../../../api/ApiError";
import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import { appLifecycle } from "../../../platform/appLifecycle";
import { openScript } from "../../../scripts/openScript";
import { scriptPage } from "../../../scripts/scriptPages";
import type { Basis, ScriptWork } from "../../../scripts/ScriptWork";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { type FailureText, isDeclined, message } from "./assistantTexts";

interface Task {
  readonly text: string;
  /** The episode whose scenes are being written, if the task is for a single episode. */
  readonly episodeId?: string;
  /** The progress of a batch of episodes, if the task is part of one. */
  readonly batch?: Batch;
}

export interface Batch {
  readonly done: number;
  readonly total: number;
}

/**
 * How a task ended: "unchanged" if there was nothing new, "kept" if the person refused to have parts
 * replaced.
 */
export type Outcome = "written" | "partly" | "unchanged" | "kept" | "failed";

/** A page that shows the script. */
export interface Watcher {
  showScenes(): void;
}

/** Runs the assistant's tasks for one script, and tells the person how each of them ended. */
export class AssistantTasks {
  underWay: readonly Task[] = [];
  readonly watchers = new Set<Watcher>();

  constructor(readonly work: ScriptWork) {
    makeAutoObservable(this, { work: observableRef, underWay: observableShallow, watchers: false });
  }

  /**
   * Runs a task and saves what it has written. The script stays open until then, even if its page closes. If
   * nothing was written, `write` itself has to explain that in the chat.
   */
  async run(
    task: Task,
    textOf: FailureText,
    write: (basis: Basis) => Promise<Outcome>,
  ): Promise<Outcome> {
    const basis = this.work.takeBasis();
    const held = openScript(this.work.script.id);
    const end = this.begin(task);
    let outcome: Outcome = "failed";
    try {
      await this.syncAndRefresh();
      outcome = await write(basis);
    } catch (failure) {
      const text = textOf(failure);
      if (task.episodeId || !isDeclined(failure)) this.sayFailed(text);
      else outcome = this.decline(text);
    }
    if (outcome === "written" || outcome === "partly") this.work.noteChange(basis);
    end();
    this.work.release(basis);
    this.tell(outcome);
    await this.work.sync();
    (await held).end();
    return outcome;
  }

  /** Shows a task as under way. Returns a function that ends it. */
  begin(task: Task): () => void {
    this.underWay = [...this.underWay, task];
    return () => this.end(task);
  }

  note(text: string): void {
    if (this.underWay.length > 1) this.noteProgress(text);
    else this.work.say(message("system", text));
  }

  /**
   * Adds a note of progress to the chat. If the chat still ends with one after a reload, the task was cut
   * off. The task then starts again, and must not repeat its note.
   */
  noteProgress(text: string): void {
    if (this.work.messages.at(-1)?.content === text) return;
    this.work.say(message("system", text, { isUnderWay: true }));
  }

  /**
   * Adds a failure to the chat. Does nothing while the browser unloads the app: that cancels all calls, and
   * the request can be resumed after the reload.
   */
  sayFailed(text: string, about?: { isUnderWay: boolean }): void {
    if (appLifecycle.state !== "detached") this.work.say(message("error", text, about));
  }

  noteKept(): "kept" {
    // Doesn't use `note`: with another task under way, that would mark the request as unfinished.
    this.work.say(message("system", "已保留现有内容，剧本没有改动"));
    return "kept";
  }

  noteUnchanged(text: string): "unchanged" {
    this.note(text);
    return "unchanged";
  }

  /**
   * Tells whether the person accepts that the script becomes the `next` one. Loads changes from other devices
   * after each consent, and asks again if more would be lost now. Some servers replace parts as soon as they
   * are asked to write, so this must come before.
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

  /**
   * Makes the phone and the server equal before a task, since the assistant works with the server's version.
   */
  private async syncAndRefresh(): Promise<void> {
    if (!(await this.work.sync())) throw new ApiError(this.work.problem || "剧本未能保存");
    await this.work.refresh();
  }

  private end(task: Task): void {
    this.underWay = this.underWay.filter((other) => other !== task);
  }

  /** Shows the server's refusal as a normal answer. An error would offer a retry, which can't help here. */
  private decline(text: string): "unchanged" {
    this.work.say(message("assistant", text));
    return "unchanged";
  }

  /**
   * Tells the person how a task ended. A page that shows the script needs this only for failures, since its
   * chat shows the rest. Elsewhere a notice appears, but only after the last task.
   */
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
