import { makeAutoObservable, observableRef, observableShallow } from "mobx";
import { ApiError } from "../../../api/ApiError";
import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import { appLifecycle } from "../../../platform/appLifecycle";
import { openScript } from "../../../scripts/openScript";
import { scriptPage } from "../../../scripts/scriptPages";
import type { Basis, ScriptWork } from "../../../scripts/ScriptWork";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { type FailureText, isDeclined, message } from "./assistantTexts";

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

/** What came of a task: nothing new, too, and the person may rather `keep` what they have. */
export type Outcome = "written" | "partly" | "unchanged" | "kept" | "failed";

/** A page that shows the script. */
export interface Watcher {
  showScenes(): void;
}

/** What the assistant is writing in one script, and how its person learns what came of that. */
export class AssistantTasks {
  underWay: readonly Task[] = [];
  readonly watchers = new Set<Watcher>();

  constructor(readonly work: ScriptWork) {
    makeAutoObservable(this, { work: observableRef, underWay: observableShallow, watchers: false });
  }

  /**
   * Holds the script open until the answer is in it, and saves what came of it. Where nothing did, `write`
   * says why in the chat.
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
      await this.meetServer();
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

  /** Gives a function for the end of it. */
  begin(task: Task): () => void {
    this.underWay = [...this.underWay, task];
    return () => this.end(task);
  }

  note(text: string): void {
    if (this.underWay.length > 1) this.noteProgress(text);
    else this.work.say(message("system", text));
  }

  /** A chat that ends with such a note was cut off. Whoever goes on there needn't say it again. */
  noteProgress(text: string): void {
    if (this.work.messages.at(-1)?.content === text) return;
    this.work.say(message("system", text, { isUnderWay: true }));
  }

  /** A page on its way out loses its calls by that alone: whoever comes back finds the chat cut off. */
  sayFailed(text: string, about?: { isUnderWay: boolean }): void {
    if (appLifecycle.state !== "detached") this.work.say(message("error", text, about));
  }

  noteKept(): "kept" {
    // Closes the request, where `note` might only report progress: what else was to follow is left out now.
    this.work.say(message("system", "已保留现有内容，剧本没有改动"));
    return "kept";
  }

  noteUnchanged(text: string): "unchanged" {
    this.note(text);
    return "unchanged";
  }

  /**
   * Whether the script may become the `next` one. Other devices may add to it while its person thinks about
   * that, and some servers replace it as soon as they are asked: it is looked at again before.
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

  /** The assistant knows what the server has, and the person what other devices did. */
  private async meetServer(): Promise<void> {
    if (!(await this.work.sync())) throw new ApiError(this.work.problem || "剧本未能保存");
    await this.work.refresh();
  }

  private end(task: Task): void {
    this.underWay = this.underWay.filter((other) => other !== task);
  }

  /** An answer like any other: there is nothing to try again. */
  private decline(text: string): "unchanged" {
    this.work.say(message("assistant", text));
    return "unchanged";
  }

  /** Whoever looks at the chat sees the rest there. Others hear of the end, and not of each step. */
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
