import type { ChatMessageModel } from "../../../api/scripts/ChatMessageModel";
import type { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import { generateOutline, modifyScript } from "../../../api/scripts/scriptGeneration";
import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import type { ScriptWork } from "../../../scripts/ScriptWork";
import { applyChanges, applyOutline, withoutStory } from "./applyReply";
import { AssistantTasks, type Watcher } from "./AssistantTasks";
import {
  changeText,
  message,
  nothingToWrite,
  WHICH_EPISODE,
  outlineText,
  requestFor,
  requestForAll,
  type ScriptCreationMode,
  turnFailure,
  WRITING,
} from "./assistantTexts";
import { EpisodeWriter } from "./EpisodeWriter";
import { LastWish } from "./LastWish";
import { readDetailRequest } from "./readDetailRequest";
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
    void this.lastWish.afterOtherTabs();
    return () => void this.tasks.watchers.delete(watcher);
  }

  /** The person may have `agreed` already to lose parts of the script. */
  ask(text: string, mode: ScriptCreationMode, agreed?: Set<string>): Promise<void> {
    const asked = message("user", text, { mode });
    if (agreed) this.#agreed.set(asked.id, agreed);
    return this.#begin(asked);
  }

  /** Writes the scenes of this episode, whatever words its texts contain, unless it has some by then. */
  async askForEpisode(episode: EpisodeModel): Promise<void> {
    if (this.isWritingEpisode(episode.id)) return;
    const about = { mode: "detail", episodeId: episode.id };
    await this.#begin(message("user", requestFor(episode), about));
  }

  askForAll(episodes: readonly EpisodeModel[]): Promise<void> {
    return this.#begin(message("user", requestForAll(episodes), { mode: "detail" }));
  }

  retry(): Promise<void> {
    return this.lastWish.afterOtherTabs((asked) => this.#fulfil(asked));
  }

  #begin(asked: ChatMessageModel): Promise<void> {
    return this.lastWish.begin(asked, () => this.#fulfil(asked));
  }

  #fulfil(asked: ChatMessageModel): Promise<void> {
    const { content, metadata = {} } = asked;
    const episode = this.work.script.episodes.find(({ id }) => id === metadata.episodeId);
    if (episode) return this.#episodes.writeMissing(episode);
    if (metadata.mode === "detail") return this.#writeWhatIsNamed(asked);
    return metadata.mode === "edit" ? this.#change(content) : this.#writeOutline(asked);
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
      if (!(await work.gate.opensFor(withoutStory, agreed))) return tasks.noteKept();
      const { id, episodes } = work.script;
      const { outline, notice } = await generateOutline(asked.content, { projectId: id });
      // Writing takes minutes: others may have worked on the script since.
      await work.refresh().catch(() => {});
      const apply = (script: ScriptModel) => applyOutline(script, outline);
      if (!(await work.takeAnswer(basis, apply, agreed))) return tasks.noteKept();
      work.say(message("assistant", outlineText(outline)));
      if (notice) tasks.note(notice);
      tasks.note("生成完成");
      const saved = episodes.length === 0 ? "首次生成，已自动保存" : "剧本已更新并保存";
      if (await work.sync()) tasks.note(savedText(work, saved));
    });
  }

  async #change(text: string): Promise<void> {
    const { work, tasks } = this;
    if (work.script.episodes.length === 0)
      return work.say(message("assistant", "请先创建剧本后再进行修改。"));
    await tasks.run({ text: WRITING }, turnFailure("剧本修改失败"), async (basis) => {
      const sent = basis.script;
      const changed = applyChanges(sent, await modifyScript(sent, text));
      // What others write meanwhile stays like the person's own words: it isn't what was to change.
      if (!(await work.takeAnswer({ script: sent }, () => changed))) return tasks.noteKept();
      work.say(message("assistant", changeText(sent, changed)));
      tasks.note("生成完成");
    });
  }

  async #writeWhatIsNamed(asked: ChatMessageModel): Promise<void> {
    const { work, tasks } = this;
    const { episodes } = work.script;
    if (episodes.length === 0)
      return work.say(message("assistant", "请先创建剧本大纲，然后再进行细化创作。"));

    const request = readDetailRequest(asked.content, episodes);
    switch (request.kind) {
      case "all":
        return this.#episodes.writeAll();
      case "change":
        return this.#leadToChange(asked.content);
      case "rewrite":
        return this.#episodes.rewrite(request.episode, this.#agreedFor(asked));
      case "missing": {
        const { episode, sought } = request;
        if (sought !== undefined)
          tasks.noteProgress(`⚠️ 未找到第 ${sought} 集，将为您生成第 ${episode.episodeNumber} 集`);
        // Asked again, it is about this one, which may be there by then.
        work.say(asked.copyWith({ metadata: { ...asked.metadata, episodeId: episode.id } }));
        return this.#episodes.writeMissing(episode);
      }
      case "unclear":
        return work.say(message("assistant", WHICH_EPISODE));
      case "none":
        return work.say(nothingToWrite(episodes, request.sought));
    }
  }

  /** Whoever wants something else about scenes that are there doesn't want other scenes. */
  async #leadToChange(text: string): Promise<void> {
    for (const watcher of this.tasks.watchers) watcher.switchScriptMode("edit");
    await this.#change(text);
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
