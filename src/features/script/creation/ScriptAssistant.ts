import { makeAutoObservable, observableRef, observableShallow, runInAction } from "mobx";
import { ApiError } from "../../../api/ApiError";
import type { ChatMessageModel } from "../../../api/scripts/ChatMessageModel";
import type { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import {
  generateEpisodeScript,
  generateOutline,
  modifyScript,
} from "../../../api/scripts/scriptGeneration";
import type { SceneModel } from "../../../api/scripts/SceneModel";
import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import { session } from "../../../api/Session";
import { bestEffort } from "../../../kernel/bestEffort";
import { pause } from "../../../kernel/pause";
import { inOneTab } from "../../../platform/inOneTab";
import { openScript } from "../../../scripts/openScript";
import { scriptPage } from "../../../scripts/scriptPages";
import { changePart } from "../../../scripts/changePart";
import { renameCharacter } from "../../../scripts/castNames";
import { inOrder } from "../../../scripts/mergeScripts";
import type { Basis, ScriptWork } from "../../../scripts/ScriptWork";
import { asRecorded } from "../../../scripts/sync/scriptServer";
import { GStorage } from "../../../storage/GStorage";
import { ownedKey } from "../../../storage/owned";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { applyChanges, applyOutline, applyScenes, withId, withoutStory } from "./applyReply";
import {
  changeText,
  completionMessage,
  episodeFailure,
  type FailureText,
  failureText,
  message,
  nothingToWrite,
  WHICH_EPISODE,
  outlineText,
  requestFor,
  requestForAll,
  type ScriptCreationMode,
  turnFailure,
} from "./assistantTexts";
import { readDetailRequest } from "./readDetailRequest";
import { savedText } from "./saveAndTell";
import { hasScenes, isFullyWritten } from "./scriptProgress";

/** Between the episodes of a batch, so that the server has time for others. */
const BREATH_MS = 1000;

const WRITING = "正在生成中";
const NOTHING_MISSING = "所有剧集都已有场景，无需批量生成";

/** Something that the assistant is writing. */
interface Task {
  readonly text: string;
  /** The episode whose scenes it writes. */
  readonly episodeId?: string;
  /** For one out of several. */
  readonly batch?: Batch;
}

interface Written {
  readonly answer: EpisodeModel;
  /** Some servers keep the scenes at once. */
  readonly areScenesCreated: boolean;
}

interface Batch {
  readonly done: number;
  readonly total: number;
}

/** A page that shows the script. */
interface Watcher {
  showScenes(): void;
  switchScriptMode(mode: ScriptCreationMode): void;
}

/**
 * Writes one script with its person. An answer may take minutes: the work goes on when the page has
 * closed, and a page that opens the script again finds it under way.
 */
export class ScriptAssistant {
  tasks: readonly Task[] = [];
  /** While it learns from other tabs what became of the last wish. */
  isCatchingUp = false;
  readonly #watchers = new Set<Watcher>();
  /** By the messages that it was asked for. */
  readonly #agreed = new Map<string, Set<string>>();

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
    if (this.unanswered) void this.afterOtherTabs(this.unanswered);
    return () => void this.#watchers.delete(watcher);
  }

  /**
   * What the person last asked for, if it failed, or a reload cut the answer off. What another device has
   * asked for may be on its way there.
   */
  get unanswered(): ChatMessageModel | undefined {
    const { messages } = this.work;
    const last = messages.at(-1);
    const isOpen = last?.isUser || last?.messageType === "error" || last?.metadata?.isUnderWay;
    const asked = messages.findLast(({ isUser }) => isUser);
    const isOwn = asked?.id === GStorage.projects.get(this.#askedKey);
    return isOpen && isOwn && !this.isWriting && !this.isCatchingUp ? asked : undefined;
  }

  async retry(): Promise<void> {
    const asked = this.unanswered;
    if (asked) await this.afterOtherTabs(asked, () => this.#answer(asked));
  }

  /** The person may have `agreed` already to lose parts of the script. */
  answer(text: string, mode: ScriptCreationMode, agreed?: Set<string>): Promise<void> {
    return this.#ask(message("user", text, { mode }), agreed);
  }

  /** Writes the scenes of this episode, whatever words its texts contain, unless it has some by then. */
  async askForEpisode(episode: EpisodeModel): Promise<void> {
    if (this.isWritingEpisode(episode.id)) return;
    const about = { mode: "detail", episodeId: episode.id };
    await this.#ask(message("user", requestFor(episode), about));
  }

  askForAll(episodes: readonly EpisodeModel[]): Promise<void> {
    return this.#ask(message("user", requestForAll(episodes), { mode: "detail" }));
  }

  /** Does what a message asks for. Other tabs leave that to this one. */
  respond(asked: ChatMessageModel): Promise<void> {
    const answering = this.#answer(asked);
    bestEffort(inOneTab(tabLockOf(asked), () => answering));
    return answering;
  }

  #answer(asked: ChatMessageModel): Promise<void> {
    const { content, metadata = {} } = asked;
    const episode = this.work.script.episodes.find(({ id }) => id === metadata.episodeId);
    if (episode) return this.#writeMissing(episode);
    if (metadata.mode === "detail") return this.#writeWhatIsNamed(asked);
    return metadata.mode === "edit" ? this.#change(content) : this.#writeOutline(asked);
  }

  /** Another tab may be answering, or have done so by now. `answer` is for what is still open then. */
  private async afterOtherTabs(
    asked: ChatMessageModel,
    answer?: () => Promise<void>,
  ): Promise<void> {
    this.isCatchingUp = true;
    await inOneTab(tabLockOf(asked), async () => {
      await this.work.refresh().catch(() => {});
      runInAction(() => (this.isCatchingUp = false));
      if (this.unanswered?.id === asked.id) await answer?.();
    });
  }

  #ask(asked: ChatMessageModel, agreed?: Set<string>): Promise<void> {
    if (agreed) this.#agreed.set(asked.id, agreed);
    bestEffort(GStorage.projects.put(this.#askedKey, asked.id));
    this.work.say(asked);
    return this.respond(asked);
  }

  /** Holds the id of what was asked for last on this phone. */
  get #askedKey(): string {
    return ownedKey(`asked_${this.work.script.id}`, session.currentUser?.id);
  }

  /** What the person has let go for this message. Asking again for the same needn't ask them again. */
  #agreedFor({ id }: ChatMessageModel): Set<string> {
    const agreed = this.#agreed.get(id) ?? new Set();
    this.#agreed.set(id, agreed);
    return agreed;
  }

  async #writeOutline(asked: ChatMessageModel): Promise<void> {
    const agreed = this.#agreedFor(asked);
    await this.#run({ text: WRITING }, turnFailure("大纲生成失败"), async (basis) => {
      await this.#meetServer();
      if (!(await this.work.gate.opensFor(withoutStory, agreed))) return this.#noteKept();
      const { id, episodes } = this.work.script;
      const { outline, notice } = await generateOutline(asked.content, { projectId: id });
      // Writing takes minutes: others may have worked on the script since.
      await this.work.refresh().catch(() => {});
      const apply = (script: ScriptModel) => applyOutline(script, outline);
      if (!(await this.work.takeAnswer(basis, apply, agreed))) return this.#noteKept();
      this.work.say(message("assistant", outlineText(outline)));
      if (notice) this.#note(notice);
      this.#note("生成完成");
      const saved = episodes.length === 0 ? "首次生成，已自动保存" : "剧本已更新并保存";
      if (await this.work.sync()) this.#note(savedText(this.work, saved));
    });
  }

  async #change(text: string): Promise<void> {
    if (this.work.script.episodes.length === 0)
      return this.work.say(message("assistant", "请先创建剧本后再进行修改。"));
    await this.#run({ text: WRITING }, turnFailure("剧本修改失败"), async (basis) => {
      await this.#meetServer();
      const sent = basis.script;
      const changed = applyChanges(sent, await modifyScript(sent, text));
      // What others write meanwhile stays like the person's own words: it isn't what was to change.
      if (!(await this.work.takeAnswer({ script: sent }, () => changed))) return this.#noteKept();
      this.work.say(message("assistant", changeText(sent, changed)));
      this.#note("生成完成");
    });
  }

  async #writeWhatIsNamed(asked: ChatMessageModel): Promise<void> {
    const { episodes } = this.work.script;
    if (episodes.length === 0)
      return this.work.say(message("assistant", "请先创建剧本大纲，然后再进行细化创作。"));

    const request = readDetailRequest(asked.content, episodes);
    switch (request.kind) {
      case "all":
        return this.#writeAll();
      case "change":
        return this.#leadToChange(asked.content);
      case "rewrite":
        return this.#rewrite(request.episode, this.#agreedFor(asked));
      case "missing": {
        const { episode, sought } = request;
        if (sought !== undefined)
          this.#noteProgress(`⚠️ 未找到第 ${sought} 集，将为您生成第 ${episode.episodeNumber} 集`);
        // Asked again, it is about this one, which may be there by then.
        this.work.say(asked.copyWith({ metadata: { ...asked.metadata, episodeId: episode.id } }));
        return this.#writeMissing(episode);
      }
      case "unclear":
        return this.work.say(message("assistant", WHICH_EPISODE));
      case "none":
        return this.work.say(nothingToWrite(episodes, request.sought));
    }
  }

  /** Whoever wants something else about scenes that are there doesn't want other scenes. */
  async #leadToChange(text: string): Promise<void> {
    for (const watcher of this.#watchers) watcher.switchScriptMode("edit");
    await this.#change(text);
  }

  #rewrite(episode: EpisodeModel, agreed: Set<string>): Promise<void> {
    const bare = (script: ScriptModel) => changePart(script, episode.id, { scenes: [] });
    return this.#writeEpisode(episode, async (basis) => {
      if (!(await this.work.gate.opensFor(bare, agreed))) return this.#noteKept();
      return this.#takeScenes(episode, await this.#fetchScenes(episode), basis, agreed);
    });
  }

  #writeMissing(episode: EpisodeModel): Promise<void> {
    return this.#writeEpisode(episode, async (basis) => {
      if (await this.#addScenes(episode, basis)) return true;
      this.#note(`第 ${episode.episodeNumber} 集已有场景，无需再次生成`);
      return false;
    });
  }

  /** Gives false if another device has had it written, or the server has kept what a lost answer held. */
  async #addScenes(episode: EpisodeModel, basis: Basis): Promise<boolean> {
    if (hasScenes(this.#find(episode.id))) return false;
    const written = await this.#fetchScenes(episode);
    const scenes = theirScenes(basis, episode, written.answer);
    if (scenes.length === 0) return this.#takeScenes(episode, written, basis);
    // What came from there while this was written stays in its place.
    await this.work.takeAnswer(basis, (script) => changePart(script, episode.id, { scenes }));
    return false;
  }

  /** Throws if it was removed meanwhile. */
  #find(id: string): EpisodeModel {
    const episode = this.work.script.episodes.find((each) => each.id === id);
    if (!episode) throw new ApiError("这一集已被删除");
    return episode;
  }

  async #writeEpisode(
    episode: EpisodeModel,
    write: (basis: Basis) => Promise<boolean>,
  ): Promise<void> {
    const { id, episodeNumber, title } = episode;
    const task = { text: `正在生成第 ${episodeNumber} 集：${title}`, episodeId: id };
    await this.#run(task, episodeFailure(episode), async (basis) => {
      await this.#meetServer();
      if (!(await write(basis))) return false;
      if (isFullyWritten(this.work.script)) this.#finish();
      this.#note(`剧本第 ${episodeNumber} 集详细内容生成完成！`);
    });
  }

  async #writeAll(): Promise<void> {
    await this.#run({ text: WRITING }, failureText, async (basis) => {
      await this.#meetServer();
      const pending = this.work.script.episodes.filter((episode) => !hasScenes(episode));
      const total = pending.length;
      if (total === 0) return this.#note(NOTHING_MISSING);

      let written = 0;
      this.#noteProgress(`开始批量生成，共 ${total} 集`);
      for (const [done, episode] of pending.entries())
        if (await this.#writeOneOfMany(episode, basis, { done, total })) written++;
      const left = this.work.script.episodes.filter((episode) => !hasScenes(episode)).length;
      if (written === 0 && left > 0) throw new Error("没有一集写成，请稍后再试");
      if (written === 0) return this.#note(NOTHING_MISSING);
      this.#note(
        `批量生成完成！共生成了 ${written} 集的详细剧本${left > 0 ? `，还有 ${left} 集未完成` : ""}`,
      );
      if (isFullyWritten(this.work.script)) this.#finish();
    });
  }

  /** One that somebody else has written or begun meanwhile is left to them. */
  async #writeOneOfMany(episode: EpisodeModel, basis: Basis, batch: Batch): Promise<boolean> {
    const { id, episodeNumber, title } = episode;
    await this.work.refresh().catch(() => {});
    if (this.isWritingEpisode(id)) return false;
    const text = `正在生成第 ${episodeNumber} 集：${title}`;
    const end = this.begin({ text, episodeId: id, batch });
    try {
      if (!(await this.#addScenes(episode, basis))) return false;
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

  /** An answer that comes after its person has renamed somebody calls them by the new name, too. */
  async #fetchScenes(episode: EpisodeModel): Promise<Written> {
    const sent = this.work.script;
    const { episode: written, areScenesCreated } = await generateEpisodeScript(episode.id, sent);
    const needsLook = areScenesCreated || written.episodeNumber !== episode.episodeNumber;
    const recorded = needsLook
      ? await asRecorded(written, episode, sent).catch(() => undefined)
      : written;
    // Where the look fails, the next save finds the records by their numbers and places.
    if (recorded) await this.work.refresh().catch(() => {});
    this.#find(episode.id);
    const named = this.work.script.characters.reduce(
      (script, { id, name }) => renameCharacter(script, id, name),
      sent.copyWith({ episodes: [recorded ?? written] }),
    );
    const [answer] = named.episodes as [EpisodeModel];
    return { answer: answer.copyWith({ scenes: answer.scenes.map(withId) }), areScenesCreated };
  }

  async #takeScenes(
    episode: EpisodeModel,
    { answer, areScenesCreated }: Written,
    basis: Basis,
    agreed?: Set<string>,
  ): Promise<boolean> {
    const apply = (script: ScriptModel) => applyScenes(script, episode, answer);
    if (!(await this.work.takeAnswer(basis, apply, agreed))) return this.#noteKept();
    this.#noteProgress(`第 ${episode.episodeNumber} 集生成完成`);

    const watcher = [...this.#watchers].at(-1);
    if (watcher && areScenesCreated)
      CustomSnackBar.showWithAction("剧本生成完成，场景已自动创建", "查看场景", () =>
        watcher.showScenes(),
      );
    else if (watcher) CustomSnackBar.showCenterToast("剧本生成完成");
    await this.#yieldToFirst(episode, answer, basis);
    return true;
  }

  /** Of two devices that write an episode in the same moment, the first to save it has written it. */
  async #yieldToFirst(episode: EpisodeModel, answer: EpisodeModel, basis: Basis): Promise<void> {
    const former = theirScenes(basis, episode, answer);
    await this.work.sync();
    const theirs = theirScenes(basis, episode, answer);
    if (theirs.length === 0 || theirs.some(({ id }) => has(former, id))) return;
    const scenes = this.#find(episode.id).scenes.filter(({ id }) => !has(answer.scenes, id));
    this.work.change((script) =>
      changePart(script, episode.id, { scenes: inOrder(scenes, "sceneNumber") }),
    );
  }

  /** The assistant knows what the server has, and the person what other devices did. */
  async #meetServer(): Promise<void> {
    if (!(await this.work.sync())) throw new ApiError(this.work.problem || "剧本未能保存");
    await this.work.refresh();
  }

  #noteKept(): false {
    this.#note("已保留现有内容，剧本没有改动");
    return false;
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

  /**
   * Holds the script open until the answer is in it, and saves what came of it. `write` gives false where
   * nothing did, and the chat says why.
   */
  async #run(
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
      if ((await write(basis)) === false) outcome = this.work.messages.at(-1)!.content;
    } catch (failure) {
      problem = textOf(failure);
      this.work.say(message("error", problem));
    }
    end();
    this.work.release(basis);
    if (this.#watchers.size === 0) this.#tellAbsent(problem ?? outcome);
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

const has = (scenes: readonly SceneModel[], id: string) => scenes.some((scene) => scene.id === id);

/** What the episode holds elsewhere, beside an `answer` that the server may have kept. */
const theirScenes = ({ script }: Basis, { id }: EpisodeModel, answer: EpisodeModel) =>
  script.episodes
    .find((episode) => episode.id === id)
    ?.scenes.filter((scene) => !has(answer.scenes, scene.id)) ?? [];

const tabLockOf = ({ id }: ChatMessageModel) => `answer ${id}`;

const assistants = new WeakMap<ScriptWork, ScriptAssistant>();

/** The one that works on this script, also for a page that opens it again. */
export function assistantOf(work: ScriptWork): ScriptAssistant {
  const known = assistants.get(work);
  if (known) return known;
  const assistant = new ScriptAssistant(work);
  assistants.set(work, assistant);
  return assistant;
}
