import { ApiError } from "../../../api/ApiError";
import type { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import { generateEpisodeScript } from "../../../api/scripts/scriptGeneration";
import type { SceneModel } from "../../../api/scripts/SceneModel";
import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import { pause } from "../../../kernel/pause";
import { renameCharacter } from "../../../scripts/castNames";
import { changePart } from "../../../scripts/changePart";
import { inOrder } from "../../../scripts/mergeScripts";
import { describeLosses, lossesBetween, textOf } from "../../../scripts/losses";
import type { Basis, ScriptWork } from "../../../scripts/ScriptWork";
import { asRecorded } from "../../../scripts/sync/scriptServer";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { applyScenes, withId } from "./applyReply";
import type { AssistantTasks, Batch, Outcome } from "./AssistantTasks";
import {
  completionMessage,
  episodeFailure,
  failureText,
  NOTHING_MISSING,
  WRITING,
  writtenText,
} from "./assistantTexts";
import { hasScenes, isFullyWritten } from "./scriptProgress";

const PAUSE_MS = 1000;

interface Written {
  readonly answer: EpisodeModel;
  /** Whether the server has already saved the new scenes, as some servers do at once. */
  readonly areScenesCreated: boolean;
}

export class EpisodeWriter {
  constructor(
    private readonly work: ScriptWork,
    private readonly tasks: AssistantTasks,
    private readonly askedId: string,
  ) {}

  /** `agreed` lists what may be replaced without a further question. */
  rewrite(episode: EpisodeModel, agreed: Set<string>): Promise<Outcome> {
    const { id, episodeNumber } = episode;
    const bare = (script: ScriptModel) => changePart(script, id, { scenes: [] });
    return this.#write(episode, async (basis) => {
      if (!(await this.tasks.mayReplace(bare, agreed))) return this.tasks.noteKept();
      const former = wordsOf(this.#find(id));
      const written = await this.#fetchScenes(episode, basis);
      const isNew = wordsOf(written.answer) !== former;
      if (isNew || written.areScenesCreated) {
        const outcome = await this.#takeScenes(episode, written, basis, agreed);
        if (isNew || outcome === "kept") return outcome;
      }
      return this.tasks.noteUnchanged(`第 ${episodeNumber} 集新写的和原来一样`);
    });
  }

  writeMissing(episode: EpisodeModel): Promise<Outcome> {
    return this.#write(episode, async (basis) =>
      (await this.#addScenes(episode, basis))
        ? "written"
        : this.tasks.noteUnchanged(`第 ${episode.episodeNumber} 集已有场景，无需再次生成`),
    );
  }

  writeAll(ids: readonly string[]): Promise<Outcome> {
    return this.tasks.run(this.askedId, { text: WRITING }, failureText, async (basis) => {
      const pending = this.work.script.episodes.filter(
        (episode) => !hasScenes(episode) && ids.includes(episode.id),
      );
      const total = pending.length;
      if (total === 0) return this.tasks.noteUnchanged(NOTHING_MISSING);

      let written = 0;
      this.tasks.noteProgress(`开始批量生成，共 ${total} 集`);
      for (const [done, episode] of pending.entries())
        if (await this.#writeOneOfMany(episode, basis, { done, total })) written++;
      const left = this.work.script.episodes.filter((episode) => !hasScenes(episode)).length;
      if (written === 0 && left > 0) throw new Error("没有一集写成，请稍后再试");
      if (written === 0) return this.tasks.noteUnchanged(NOTHING_MISSING);
      const rest = left > 0 ? `，还有 ${left} 集未完成，说“继续”就能接着写` : "";
      this.tasks.note(`批量生成完成！共生成了 ${written} 集的详细剧本${rest}`);
      if (isFullyWritten(this.work.script)) this.#finish();
      return written < total ? "partly" : "written";
    });
  }

  async #writeOneOfMany(episode: EpisodeModel, basis: Basis, batch: Batch): Promise<boolean> {
    const { id } = episode;
    await this.work.refresh().catch(() => {});
    if (this.tasks.underWay.some(({ episodeId }) => episodeId === id)) return false;
    const end = this.tasks.begin({ ...taskOf(episode), batch });
    try {
      if (!(await this.#addScenes(episode, basis))) return false;
      void this.work.sync();
      return true;
    } catch (failure) {
      this.tasks.sayFailed(episodeFailure(episode)(failure), { isUnderWay: true });
      return false;
    } finally {
      if (batch.done + 1 < batch.total) await pause(PAUSE_MS);
      end();
    }
  }

  #write(episode: EpisodeModel, write: (basis: Basis) => Promise<Outcome>): Promise<Outcome> {
    return this.tasks.run(this.askedId, taskOf(episode), episodeFailure(episode), async (basis) => {
      const wasWritten = isFullyWritten(this.work.script);
      const outcome = await write(basis);
      if (outcome !== "written") return outcome;
      if (!wasWritten && isFullyWritten(this.work.script)) this.#finish();
      const { before, after } = basis.steps.at(-1)!;
      this.tasks.note(writtenText(episode, describeLosses(lossesBetween(before, after))));
      return outcome;
    });
  }

  async #addScenes(episode: EpisodeModel, basis: Basis): Promise<boolean> {
    if (hasScenes(this.#find(episode.id))) return false;
    const written = await this.#fetchScenes(episode, basis);
    const scenes = theirScenes(basis, episode, written.answer);
    if (scenes.length === 0) return (await this.#takeScenes(episode, written, basis)) === "written";
    // The episode has got other scenes meanwhile. They stay, and the new ones are dropped.
    await this.work.takeAnswer(basis, (script) => changePart(script, episode.id, { scenes }));
    return false;
  }

  #find(id: string): EpisodeModel {
    const episode = this.work.script.episodes.find((each) => each.id === id);
    if (!episode) throw new ApiError("这一集已被删除");
    return episode;
  }

  async #fetchScenes(episode: EpisodeModel, basis: Basis): Promise<Written> {
    if (!this.work.isOnServer(episode.id))
      throw new ApiError(this.work.problem || "这一集未能保存");
    const sent = this.work.script;
    basis.awaited = episode.id;
    const { episode: written, areScenesCreated } = await generateEpisodeScript(episode.id, sent);
    const needsLook = areScenesCreated || written.episodeNumber !== episode.episodeNumber;
    const recorded = needsLook
      ? await asRecorded(written, episode, sent).catch(() => undefined)
      : written;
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
  ): Promise<"written" | "kept"> {
    const apply = (script: ScriptModel) => applyScenes(script, episode, answer);
    if (!(await this.work.takeAnswer(basis, apply, agreed))) return this.tasks.noteKept();
    this.tasks.noteProgress(`第 ${episode.episodeNumber} 集生成完成`);

    const watcher = [...this.tasks.watchers].at(-1);
    if (watcher && areScenesCreated)
      CustomSnackBar.showWithAction("剧本生成完成，场景已自动创建", "查看场景", () =>
        watcher.showScenes(),
      );
    else if (watcher) CustomSnackBar.showCenterToast("剧本生成完成");
    await this.#yieldToFirst(episode, answer, basis);
    return "written";
  }

  /** If two devices have written the same episode at once, keeps the scenes that were saved first. */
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

  #finish(): void {
    this.work.say(completionMessage(this.work.script));
  }
}

const taskOf = ({ id, episodeNumber, title }: EpisodeModel) => ({
  text: `正在生成第 ${episodeNumber} 集：${title}`,
  episodeId: id,
});

const wordsOf = ({ scenes }: EpisodeModel): string => scenes.map(textOf).join("\n");

const has = (scenes: readonly SceneModel[], id: string) => scenes.some((scene) => scene.id === id);

const theirScenes = ({ script }: Basis, { id }: EpisodeModel, answer: EpisodeModel) =>
  script.episodes
    .find((episode) => episode.id === id)
    ?.scenes.filter((scene) => !has(answer.scenes, scene.id)) ?? [];
