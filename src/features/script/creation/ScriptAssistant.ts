import type { ChatMessageModel } from "../../../api/scripts/ChatMessageModel";
import type { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import { generateOutline, modifyScript } from "../../../api/scripts/scriptGeneration";
import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import { findPart } from "../../../scripts/changePart";
import type { ScriptWork } from "../../../scripts/ScriptWork";
import { applyChanges, applyOutline, tellsTheSame, withoutStory } from "./applyReply";
import { AssistantTasks, type Outcome, type Watcher } from "./AssistantTasks";
import {
  changeText,
  message,
  NOTHING_CHANGED,
  nothingToWrite,
  WHICH_EPISODE,
  outlineText,
  requestFor,
  requestForAll,
  type ScriptCreationMode,
  turnFailure,
  wishFailure,
  WRITING,
} from "./assistantTexts";
import { EpisodeWriter } from "./EpisodeWriter";
import { LastWish } from "./LastWish";
import { modeFor } from "./modeFor";
import { type DetailRequest, readDetailRequest, type WritingRequest } from "./readDetailRequest";
import { readTalk, withoutCourtesy } from "./readTalk";
import { replyToTalk } from "./replyToTalk";
import { savedText } from "./saveAndTell";

/**
 * Writes one script with its person. An answer may take minutes: the work goes on when the page has
 * closed, and a page that opens the script again finds it under way.
 */
export class ScriptAssistant {
  readonly tasks: AssistantTasks;
  readonly lastWish: LastWish;
  readonly #episodes: EpisodeWriter;
  /** By the messages that it was asked for. */
  readonly #agreed = new Map<string, Set<string>>();

  constructor(readonly work: ScriptWork) {
    this.tasks = new AssistantTasks(work);
    this.lastWish = new LastWish(work, this.tasks);
    this.#episodes = new EpisodeWriter(work, this.tasks);
  }

  get isWriting(): boolean {
    return this.tasks.underWay.length > 0;
  }

  isWritingEpisode(id: string): boolean {
    return this.tasks.underWay.some(({ episodeId }) => episodeId === id);
  }

  /** For a page that shows the script. Gives a function for the end of it. */
  watch(watcher: Watcher): () => void {
    this.tasks.watchers.add(watcher);
    void this.lastWish.afterOtherTabs((asked) => this.#goOn(asked));
    return () => void this.tasks.watchers.delete(watcher);
  }

  /** The person may have `agreed` already to lose parts of the script. */
  async ask(text: string, mode: ScriptCreationMode, agreed?: Set<string>): Promise<void> {
    const { work } = this;
    const talk = readTalk(text, work.script);
    const order = withoutCourtesy(text, work.script);
    const asked = message("user", text, { mode: modeFor(order, mode, work.script) });
    if (agreed) this.#agreed.set(asked.id, agreed);
    if (!talk) return this.#begin(asked);
    work.say(asked);
    work.say(message("assistant", replyToTalk(talk, text, work.script)));
  }

  /** Writes the scenes of this episode, whatever words its texts contain, unless it has some by then. */
  async askForEpisode(episode: EpisodeModel): Promise<void> {
    if (this.isWritingEpisode(episode.id)) return;
    const about = { mode: "detail", episodeId: episode.id };
    await this.#begin(message("user", requestFor(episode), about));
  }

  askForAll(episodes: readonly EpisodeModel[]): Promise<void> {
    const about = { mode: "detail", isForAll: true };
    return this.#begin(message("user", requestForAll(episodes), about));
  }

  retry(): Promise<void> {
    return this.lastWish.afterOtherTabs((asked) => this.#fulfil(asked));
  }

  #begin(asked: ChatMessageModel): Promise<void> {
    return this.lastWish.begin(asked, () => this.#fulfil(asked));
  }

  /**
   * Goes on after a reload where missing scenes were to be written, or with what such a request left.
   * Anything else may replace something, and waits for its person.
   */
  async #goOn(asked: ChatMessageModel): Promise<void> {
    const { episodeId, isForAll, wish } = asked.metadata ?? {};
    if (this.lastWish.isCutOff && (episodeId || isForAll || wish)) await this.#fulfil(asked);
  }

  async #fulfil(asked: ChatMessageModel): Promise<void> {
    const { content, metadata = {} } = asked;
    if (metadata.mode === "detail") await this.#detail(asked);
    else if (typeof metadata.wish === "string") await this.#change(metadata.wish, wishFailure);
    else if (metadata.mode === "edit")
      await this.#change(withoutCourtesy(content, this.work.script));
    else await this.#writeOutline(asked);
  }

  /** What the person has let go for this message. Asking again for the same needn't ask them again. */
  #agreedFor({ id }: ChatMessageModel): Set<string> {
    const agreed = this.#agreed.get(id) ?? new Set();
    this.#agreed.set(id, agreed);
    return agreed;
  }

  async #writeOutline(asked: ChatMessageModel): Promise<void> {
    const { work, tasks } = this;
    const agreed = this.#agreedFor(asked);
    await tasks.run({ text: WRITING }, turnFailure("大纲生成失败"), async (basis) => {
      if (!(await tasks.mayReplace(withoutStory, agreed))) return tasks.noteKept();
      const former = work.script;
      const { outline, notice } = await generateOutline(withoutCourtesy(asked.content, former), {
        projectId: former.id,
      });
      // Writing takes minutes: others may have worked on the script since.
      await work.refresh().catch(() => {});
      const isKeptThere = outline.episodes.some(({ id }) => findPart(work.script, id));
      if (tellsTheSame(outline, former) && !isKeptThere)
        return tasks.noteUnchanged("新写的大纲和原来一样");
      const apply = (script: ScriptModel) => applyOutline(script, outline);
      if (!(await work.takeAnswer(basis, apply, agreed))) return tasks.noteKept();
      work.say(message("assistant", outlineText(outline)));
      if (notice) tasks.note(notice);
      tasks.note("生成完成");
      const saved = former.episodes.length === 0 ? "首次生成，已自动保存" : "剧本已更新并保存";
      if (await work.sync()) tasks.note(savedText(work, saved));
      return "written";
    });
  }

  async #change(text: string, textOf = turnFailure("剧本修改失败")): Promise<void> {
    const { work, tasks } = this;
    if (work.script.episodes.length === 0)
      return work.say(message("assistant", "请先创建剧本后再进行修改。"));
    await tasks.run({ text: WRITING }, textOf, async (basis) => {
      const sent = basis.script;
      const changed = applyChanges(sent, await modifyScript(sent, text));
      // What others write meanwhile stays like the person's own words: it isn't what was to change.
      if (!(await work.takeAnswer({ script: sent }, () => changed))) return tasks.noteKept();
      const changes = changeText(sent, changed);
      work.say(message("assistant", changes));
      if (changes === NOTHING_CHANGED) return "unchanged";
      tasks.note("生成完成");
      return "written";
    });
  }

  /** Has scenes written, and then the script changed where the message says more about them. */
  async #detail(asked: ChatMessageModel): Promise<void> {
    const { work } = this;
    const { episodes } = work.script;
    if (episodes.length === 0)
      return work.say(message("assistant", "请先创建剧本大纲，然后再进行细化创作。"));

    const request = this.#requestIn(asked);
    switch (request.kind) {
      case "change":
        return this.#change(request.wish);
      case "unclear":
        return work.say(message("assistant", WHICH_EPISODE));
      case "none":
        return work.say(nothingToWrite(episodes, request.sought));
    }
    const { wish } = request;
    if (!wish) return void (await this.#write(request, asked));

    const end = this.tasks.begin({ text: WRITING });
    const outcome = await this.#write(request, asked);
    if (outcome === "kept" || outcome === "failed") return end();
    // The scenes are written, so that another try needs to do only the rest of the message.
    work.say(asked.copyWith({ metadata: { mode: "edit", wish } }));
    const changing = this.#change(wish, wishFailure);
    end();
    await changing;
  }

  #requestIn({ content, metadata = {} }: ChatMessageModel): DetailRequest {
    const { script } = this.work;
    const { episodes } = script;
    const wish = typeof metadata.wish === "string" ? metadata.wish : undefined;
    const episode = episodes.find(({ id }) => id === metadata.episodeId);
    if (episode) return { kind: "missing", episode, wish };
    const { isForAll, episodeIds } = metadata;
    if (isForAll && Array.isArray(episodeIds))
      return { kind: "all", episodes: episodes.filter(({ id }) => episodeIds.includes(id)), wish };
    if (isForAll) return { kind: "all", wish };
    return readDetailRequest(withoutCourtesy(content, script), episodes);
  }

  /**
   * Has scenes written. A request that only adds some is noted in the message, with its episodes: another try
   * then means the same ones, though some may be written by then.
   */
  #write(request: WritingRequest, asked: ChatMessageModel): Promise<Outcome> {
    const keep = (about: object) =>
      this.work.say(asked.copyWith({ metadata: { mode: "detail", wish: request.wish, ...about } }));
    switch (request.kind) {
      case "all": {
        const episodeIds = request.episodes?.map(({ id }) => id);
        keep({ isForAll: true, episodeIds });
        return this.#episodes.writeAll(episodeIds);
      }
      case "rewrite":
        return this.#episodes.rewrite(request.episode, this.#agreedFor(asked));
      case "missing": {
        const { episode, sought } = request;
        if (sought !== undefined)
          this.tasks.noteProgress(
            `⚠️ 未找到第 ${sought} 集，将为您生成第 ${episode.episodeNumber} 集`,
          );
        keep({ episodeId: episode.id });
        return this.#episodes.writeMissing(episode);
      }
    }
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
