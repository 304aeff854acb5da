import { makeAutoObservable, observableRef, observableShallow } from "mobx";
import { ApiError } from "../../../api/ApiError";
import type { ChatMessageModel } from "../../../api/scripts/ChatMessageModel";
import type { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import {
  generateEpisodeScript,
  generateOutline,
  modifyScript,
} from "../../../api/scripts/scriptGeneration";
import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import { pause } from "../../../kernel/pause";
import { openScript } from "../../../scripts/openScript";
import { scriptPage } from "../../../scripts/scriptPages";
import type { ScriptWork } from "../../../scripts/ScriptWork";
import { asRecorded } from "../../../scripts/sync/scriptServer";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { applyChanges, applyOutline, applyScenes } from "./applyReply";
import {
  changeText,
  completionMessage,
  episodeFailure,
  type FailureText,
  failureText,
  message,
  outlineText,
  requestFor,
  requestForAll,
  type ScriptCreationMode,
  turnFailure,
} from "./assistantTexts";
import { episodeInText } from "./episodeInText";
import { hasScenes, isFullyWritten } from "./scriptProgress";

/** Between the episodes of a batch, so that the server has time for others. */
const BREATH_MS = 1000;

const WRITING = "正在生成中";

const BATCH_WORDS = /批量|多集|所有|全部|一起/;

/** Something that the assistant is writing. */
interface Task {
  readonly text: string;
  /** The episode whose scenes it writes. */
  readonly episodeId?: string;
  /** For one out of several. */
  readonly batch?: Batch;
}

interface Batch {
  readonly done: number;
  readonly total: number;
}

/** A page that shows the script. */
interface Watcher {
  showScenes(): void;
}

/**
 * Writes one script with its person. An answer may take minutes: the work goes on when the page has
 * closed, and a page that opens the script again finds it under way.
 */
export class ScriptAssistant {
  tasks: readonly Task[] = [];
  readonly #watchers = new Set<Watcher>();

  constructor(readonly work: ScriptWork) {
    makeAutoObservable(this, { work: observableRef, tasks: observableShallow });
  }

  get isWriting(): boolean {
    return this.tasks.length > 0;
  }

  isWritingEpisode(id: string): boolean {
    return this.tasks.some(({ episodeId }) => episodeId === id);
  }

  /** For a page that shows the script. Gives a function for the end of it. */
  watch(watcher: Watcher): () => void {
    this.#watchers.add(watcher);
    return () => void this.#watchers.delete(watcher);
  }

  /** What the person last asked for, if it failed, or a reload cut the answer off. */
  get unanswered(): ChatMessageModel | undefined {
    const { messages } = this.work;
    const last = messages.at(-1);
    const isOpen = last?.isUser || last?.messageType === "error" || last?.metadata?.isUnderWay;
    return isOpen && !this.isWriting ? messages.findLast(({ isUser }) => isUser) : undefined;
  }

  answer(text: string, mode: ScriptCreationMode): Promise<void> {
    return this.#ask(message("user", text, { mode }));
  }

  /** Writes the scenes of this episode, whatever words its texts contain. */
  async askForEpisode(episode: EpisodeModel): Promise<void> {
    if (this.isWritingEpisode(episode.id)) return;
    const about = { mode: "detail", episodeId: episode.id };
    await this.#ask(message("user", requestFor(episode), about));
  }

  askForAll(episodes: readonly EpisodeModel[]): Promise<void> {
    return this.#ask(message("user", requestForAll(episodes), { mode: "detail" }));
  }

  /** Does what a message asks for. */
  respond({ content, metadata = {} }: ChatMessageModel): Promise<void> {
    const episode = this.work.script.episodes.find(({ id }) => id === metadata.episodeId);
    if (episode) return this.#writeEpisode(episode);
    if (metadata.mode === "detail") return this.#writeWhatIsNamed(content);
    return metadata.mode === "edit" ? this.#change(content) : this.#writeOutline(content);
  }

  #ask(asked: ChatMessageModel): Promise<void> {
    this.work.say(asked);
    return this.respond(asked);
  }

  async #writeOutline(text: string): Promise<void> {
    const asked = this.work.script;
    const isFirst = asked.episodes.length === 0;
    await this.#run({ text: WRITING }, turnFailure("大纲生成失败"), async () => {
      await this.#saveFirst();
      const { outline, notice } = await generateOutline(text, { projectId: this.work.script.id });
      this.work.say(message("assistant", outlineText(outline)));
      this.work.takeAnswer(asked, applyOutline(asked, outline));
      if (notice) this.#note(notice);
      this.#note("生成完成");
      if (await this.work.sync()) this.#note(isFirst ? "首次生成，已自动保存" : "剧本已更新并保存");
    });
  }

  async #change(text: string): Promise<void> {
    if (this.work.script.episodes.length === 0)
      return this.work.say(message("assistant", "请先创建剧本后再进行修改。"));
    await this.#run({ text: WRITING }, turnFailure("剧本修改失败"), async () => {
      const sent = this.work.script;
      const answer = await modifyScript(sent, text);
      this.work.say(message("assistant", changeText(sent, answer)));
      this.work.takeAnswer(sent, applyChanges(sent, answer));
      this.#note("生成完成");
    });
  }

  async #writeWhatIsNamed(text: string): Promise<void> {
    const { episodes } = this.work.script;
    const [first] = episodes;
    if (!first)
      return this.work.say(message("assistant", "请先创建剧本大纲，然后再进行细化创作。"));
    if (BATCH_WORDS.test(text)) return this.#writeAll();

    const number = episodeInText(text);
    const named = episodes.find(({ episodeNumber }) => episodeNumber === number);
    if (named) return this.#writeEpisode(named);
    // Only an episode that is named is written anew.
    const next = episodes.find((episode) => !hasScenes(episode));
    if (next && number !== undefined)
      this.#noteProgress(`⚠️ 未找到第 ${number} 集，将为您生成第 ${next.episodeNumber} 集`);
    if (next) return this.#writeEpisode(next);
    if (number === undefined)
      return this.work.say(message("assistant", "每一集都已有场景。想重写哪一集？比如：重写第2集"));
    const numbers = episodes.map(({ episodeNumber }) => episodeNumber);
    this.#note(
      `未找到第 ${number} 集，目前有第 ${Math.min(...numbers)} 到 ${Math.max(...numbers)} 集`,
    );
  }

  async #writeEpisode(episode: EpisodeModel): Promise<void> {
    const { id, episodeNumber, title } = episode;
    const task = { text: `正在生成第 ${episodeNumber} 集：${title}`, episodeId: id };
    const asked = this.work.script;
    await this.#run(task, episodeFailure(episode), async () => {
      await this.#saveFirst();
      await this.#fetchScenes(episode, asked);
      if (isFullyWritten(this.work.script)) this.#finish();
      this.#note(`剧本第 ${episodeNumber} 集详细内容生成完成！`);
    });
  }

  async #writeAll(): Promise<void> {
    const asked = this.work.script;
    const pending = asked.episodes.filter((episode) => !hasScenes(episode));
    const total = pending.length;
    if (total === 0) return this.#note("所有剧集都已有场景，无需批量生成");

    let written = 0;
    this.#noteProgress(`开始批量生成，共 ${total} 集`);
    await this.#run({ text: WRITING, batch: { done: 0, total } }, failureText, async () => {
      await this.#saveFirst();
      for (const [done, episode] of pending.entries())
        if (await this.#writeOneOfMany(episode, asked, { done, total })) written++;
      if (written === 0) throw new Error("没有一集写成，请稍后再试");
      const left = total - written;
      this.#note(
        `批量生成完成！共生成了 ${written} 集的详细剧本${left > 0 ? `，还有 ${left} 集未完成` : ""}`,
      );
      if (isFullyWritten(this.work.script)) this.#finish();
    });
  }

  async #writeOneOfMany(episode: EpisodeModel, asked: ScriptModel, batch: Batch): Promise<boolean> {
    const { id, episodeNumber, title } = episode;
    const text = `正在生成第 ${episodeNumber} 集：${title}`;
    const end = this.begin({ text, episodeId: id, batch });
    try {
      await this.#fetchScenes(episode, asked);
      void this.work.sync();
      return true;
    } catch (failure) {
      this.work.say(message("error", episodeFailure(episode)(failure)));
      return false;
    } finally {
      if (batch.done + 1 < batch.total) await pause(BREATH_MS);
      end();
    }
  }

  /** They replace only what the person saw when they `asked`, which may be long before it is sent. */
  async #fetchScenes(episode: EpisodeModel, asked: ScriptModel): Promise<void> {
    const sent = this.work.script;
    const { episode: written, areScenesCreated } = await generateEpisodeScript(episode.id, sent);
    const needsLook = areScenesCreated || written.episodeNumber !== episode.episodeNumber;
    // Where the look fails, the next save finds the records by their numbers and places.
    const answer = needsLook
      ? await asRecorded(written, episode, sent).catch(() => written)
      : written;
    this.work.takeAnswer(asked, applyScenes(asked, episode, answer));
    this.#noteProgress(`第 ${episode.episodeNumber} 集生成完成`);

    const watcher = [...this.#watchers].at(-1);
    if (!watcher) return;
    if (!areScenesCreated) return CustomSnackBar.showCenterToast("剧本生成完成");
    CustomSnackBar.showWithAction("剧本生成完成，场景已自动创建", "查看场景", () =>
      watcher.showScenes(),
    );
  }

  /** The assistant knows what the server has, and its changes are told apart from the person's. */
  async #saveFirst(): Promise<void> {
    if (!(await this.work.sync())) throw new ApiError(this.work.problem || "剧本未能保存");
  }

  #finish(): void {
    this.work.say(completionMessage(this.work.script));
  }

  #note(text: string): void {
    this.work.say(message("system", text));
  }

  /** A chat that ends with such a note was cut off. */
  #noteProgress(text: string): void {
    this.work.say(message("system", text, { isUnderWay: true }));
  }

  private begin(task: Task): () => void {
    this.tasks = [...this.tasks, task];
    return () => this.end(task);
  }

  private end(task: Task): void {
    this.tasks = this.tasks.filter((other) => other !== task);
  }

  /** Holds the script open until the answer is in it, and saves what came of it. */
  async #run(task: Task, textOf: FailureText, write: () => Promise<void>): Promise<void> {
    const held = openScript(this.work.script.id);
    const end = this.begin(task);
    let problem: string | undefined;
    try {
      await write();
    } catch (failure) {
      problem = textOf(failure);
      this.work.say(message("error", problem));
    }
    end();
    if (this.#watchers.size === 0) this.#tellAbsent(problem ?? "已写好，点击查看");
    else if (problem) CustomSnackBar.showCenterToast(problem);
    await this.work.sync();
    (await held).end();
  }

  #tellAbsent(outcome: string): void {
    const { id, title } = this.work.script;
    CustomSnackBar.showNotice(
      title || "剧本创作",
      outcome,
      () => void scriptPage.open({ scriptId: id }),
    );
  }
}

const assistants = new WeakMap<ScriptWork, ScriptAssistant>();

/** The one that works on this script, also for a page that opens it again. */
export function assistantOf(work: ScriptWork): ScriptAssistant {
  const known = assistants.get(work);
  if (known) return known;
  const assistant = new ScriptAssistant(work);
  assistants.set(work, assistant);
  return assistant;
}
