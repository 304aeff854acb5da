import { ApiError, isPassing, messageOf, NetworkError } from "../../api/ApiError";
import { type CharacterModel, isNamed } from "../../api/scripts/CharacterModel";
import type { EpisodeModel } from "../../api/scripts/EpisodeModel";
import {
  contentOf,
  createCharacter,
  createEpisode,
  createProject,
  createScene,
  findProject,
  profileOf,
  saveDialogHistory,
  updateEpisode,
  updateProject,
  updateScene,
} from "../../api/scripts/projectRecords";
import {
  getEveryProject,
  getFullProject,
  type Project,
  type SavedScript,
  summaryOf,
} from "../../api/scripts/projects";
import type { SceneModel } from "../../api/scripts/SceneModel";
import { ScriptLinks } from "../../api/scripts/ScriptLinks";
import type { ScriptModel } from "../../api/scripts/ScriptModel";
import { session } from "../../api/Session";
import { bestEffort } from "../../kernel/bestEffort";
import { keptScripts } from "../../saved/keptScripts";
import { allParts, findPart, type ScriptPart } from "../changePart";
import { isSame } from "../merge";
import { mergeScripts } from "../mergeScripts";
import { fetchOr404 } from "./fetchOr404";
import { adopt, markOf, readRecords, withId, withSpeakers, wordsOf } from "./readRecords";
import { Unfinished } from "./Unfinished";

interface Failure {
  readonly text: string;
  readonly cause: unknown;
}

/** What a save sends, for the message if the server refuses it. */
interface Subject {
  readonly what: string;
  /** Where the person finds it, such as "第1集". */
  readonly place?: string;
}

interface Writing<Part> extends Subject {
  readonly mark: string;
  readonly create: (once: string) => Promise<string | undefined>;
  readonly update?: (record: Part) => Promise<void>;
}

/** More would fill the screen. The others are named after the next save. */
const MOST_NAMED = 3;

/** Saves a script to a server that stores it as many records. */
export class RecordSave {
  readonly #failures: Failure[] = [];
  /** Maps the phone's ids to the server's. */
  readonly #serverIds = new Map<string, string>();
  /** The server's ids of removed parts. New parts may take over their records. */
  readonly #spares = new Set<string>();

  constructor(
    private readonly script: ScriptModel,
    private readonly known: SavedScript,
    private readonly links: ScriptLinks,
    /** Stays the same when a save that got no clear answer is repeated, even after a reload. */
    private readonly key: string,
  ) {}

  async run(): Promise<{ revision: number; listed: Project }> {
    const { script, known, links } = this;
    if (!(await this.#hasProject())) await this.#try({ what: "项目" }, () => this.#beginProject());
    const cause = this.#failures[0]?.cause;
    // Until the project was asked for, one that the server begins for an outline couldn't be recognised.
    if (this.#isCutOff || (isPassing(cause) && !links.asked)) throw cause;
    this.#throwFailures();
    const records = (await getFullProject(links.projectId)).script;
    const newest = await readRecords(records, script, known, links);
    if (this.#isOvertaken(newest)) throw new Unfinished("剧本已在别处更新，请重新保存", 409);
    await this.#hideRemoved();

    const stepsDone = [
      await this.#succeeds(() => this.#saveProject(records)),
      await this.#succeeds(() => this.#saveEpisodes(records)),
      await this.#succeeds(() => this.#saveScenes(records, newest.script)),
    ].filter(Boolean).length;
    const isUnclear = this.#isCutOff;
    if (!isSame(script.dialogHistory, records.dialogHistory))
      await this.#try({ what: "对话" }, () =>
        saveDialogHistory(links.projectId, script.dialogHistory),
      );

    await links.note({ isAhead: this.#isAheadOf(records) });

    this.#throwFailures({ stepsDone, isUnclear });

    await links.note({ coverImageUrl: script.coverImageUrl });
    return { revision: newest.revision + 1, listed: summaryOf(script) };
  }

  /** Throws if an already saved script's project is missing. */
  async #hasProject(): Promise<boolean> {
    const { projectId, scriptId } = this.links;
    const isNew = this.known.revision === 0;
    if (isNew && projectId === scriptId) return false;
    try {
      await fetchOr404(projectId, findProject);
      return true;
    } catch (failure) {
      if (isNew && failure instanceof ApiError && failure.status === 404) return false;
      throw failure;
    }
  }

  async #beginProject(): Promise<void> {
    const { script, links } = this;
    const projects = await getEveryProject();
    const arrived = await this.#findAsked(projects);
    if (arrived) {
      // The list of scripts may already show this project as a separate script.
      bestEffort(keptScripts.remove(arrived));
      return links.link(script.id, arrived);
    }
    const words = wordsOf(script);
    await links.note({ asked: { title: words.title, formerIds: projects.map(({ id }) => id) } });
    this.#checkOwner();
    const created = await createProject(words, this.key);
    const id = created ?? (await this.#findAsked(await getEveryProject()));
    if (!id) throw new ApiError("响应格式错误");
    await links.link(script.id, id);
  }

  /**
   * Finds a project that an earlier save has created although the answer was lost, or that the server has
   * begun by itself for the assistant's outline.
   */
  async #findAsked(projects: readonly Project[]): Promise<string | undefined> {
    const { asked } = this.links;
    if (!asked) return undefined;
    const linked = ScriptLinks.all().flatMap(({ ownIds }) => [...ownIds.keys()]);
    const taken = new Set([...asked.formerIds, ...linked]);
    for (const { id, title } of projects) {
      if (taken.has(id)) continue;
      const { script } = await getFullProject(id);
      const ids = recordIdsOf(script);
      const isEmpty = ids.length + script.dialogHistory.length === 0;
      const isShared = ids.some((part) => findPart(this.script, part));
      if (isShared || (isEmpty && title === asked.title)) return id;
    }
    return undefined;
  }

  #isOvertaken(newest: SavedScript): boolean {
    if (newest === this.known) return false;
    const joined = mergeScripts(this.known.script, this.script, newest.script, (_, other) => other);
    return !isSame(joined.toMap(), this.script.toMap());
  }

  /** Some servers can't remove a part or change a character. */
  #isAheadOf(records: ScriptModel): boolean {
    const { script, links } = this;
    const isOnServer = (character: CharacterModel) => {
      const record = withId(records.characters, links.serverIdOf(character.id));
      return record ? isSame(profileOf(record), profileOf(character)) : isNamed(character);
    };
    return (
      recordIdsOf(records).some((id) => links.isHidden(id)) || !script.characters.every(isOnServer)
    );
  }

  async #hideRemoved(): Promise<void> {
    const [before, after] = [this.known.script, this.script].map((script) =>
      recordIdsOf(script).map((id) => this.links.serverIdOf(id)),
    );
    for (const id of before!) this.#spares.add(id);
    for (const id of after!) this.#spares.delete(id);
    if (this.#spares.size > 0) await this.links.hide([...this.#spares]);
  }

  async #saveProject(records: ScriptModel): Promise<void> {
    const { script, links } = this;
    if (!isSame(wordsOf(script), wordsOf(records)))
      await this.#try({ what: "项目" }, () => updateProject(links.projectId, wordsOf(script)));
    for (const character of script.characters) {
      const record = this.#recordOf(
        character,
        records.characters,
        ({ name }) => name === character.name,
      );
      // Skips a character without a name, since some servers can't rename it later.
      if (!record && !isNamed(character)) continue;
      const create = (once: string) => createCharacter(links.projectId, character, once);
      const subject = { what: "角色", place: character.name };
      await this.#write(character, record, { ...subject, mark: markOf(character), create });
    }
  }

  async #saveEpisodes(records: ScriptModel): Promise<void> {
    for (const episode of this.script.episodes) {
      const record = this.#recordOf(
        episode,
        records.episodes,
        (each) => each.episodeNumber === episode.episodeNumber && !each.finalVideoUrl,
      );
      const update = async ({ id, title, description, status }: EpisodeModel) => {
        if (title === episode.title && description === episode.description) return;
        await updateEpisode(id, episode, { isDraft: status.toLowerCase() === "draft" });
      };
      const create = (once: string) => createEpisode(this.links.projectId, episode, once);
      const subject = { what: "分集", place: `第${episode.episodeNumber}集` };
      await this.#write(episode, record, { ...subject, mark: markOf(episode), create, update });
    }
  }

  async #saveScenes(records: ScriptModel, newest: ScriptModel): Promise<void> {
    const shown = newest.episodes.flatMap(({ scenes }) => scenes);
    for (const { id, episodeNumber, scenes } of this.script.episodes) {
      const episodeId = this.#serverIds.get(id);
      if (!episodeId) continue;
      const there = withId(records.episodes, episodeId)?.scenes ?? [];
      for (const scene of scenes) {
        const place = `第${episodeNumber}集第${scene.sceneNumber}场`;
        await this.#saveScene(episodeId, place, scene, there, withId(shown, scene.id));
      }
    }
  }

  async #saveScene(
    episodeId: string,
    place: string,
    scene: SceneModel,
    records: readonly SceneModel[],
    shown: SceneModel | undefined,
  ): Promise<void> {
    const record = this.#recordOf(
      scene,
      records,
      ({ sceneNumber }) => sceneNumber === scene.sceneNumber,
    );
    const sent = withSpeakers(scene, (id) => this.links.serverIdOf(id));
    const update = async ({ id }: SceneModel) => {
      if (shown && isSame(contentOf(shown), contentOf(scene))) return;
      await updateScene(id, sent, { withShots: !shown || !isSame(shown.shots, scene.shots) });
    };
    const create = (once: string) => createScene(episodeId, sent, once);
    const mark = markOf(scene, episodeId);
    await this.#write(scene, record, { what: "场景", place, mark, create, update });
  }

  #recordOf<Part extends ScriptPart>(
    { id }: Part,
    records: readonly Part[],
    replaces: (record: Part) => boolean,
  ): Part | undefined {
    const record =
      withId(records, this.links.serverIdOf(id)) ??
      records.find((each) => this.#spares.has(each.id) && replaces(each));
    if (record) this.#spares.delete(record.id);
    return record;
  }

  async #write<Part extends ScriptPart>(
    { id }: Part,
    record: Part | undefined,
    writing: Writing<Part>,
  ): Promise<void> {
    const { links } = this;
    if (!record && !this.#isCutOff) await links.expect(id, writing.mark);
    await this.#try(writing, async () => {
      const serverId =
        record?.id ?? (await writing.create(`${this.key} ${id}`)) ?? (await this.#findCreated(id));
      if ((links.ownIds.get(serverId) ?? serverId) !== id) await links.link(id, serverId);
      this.#serverIds.set(id, serverId);
      if (!record) return;
      await writing.update?.(record);
      if (links.isHidden(record.id)) await links.show(record.id);
    });
  }

  /** Finds a new record by its mark, for servers that don't answer with its id. */
  async #findCreated(id: string): Promise<string> {
    const { script, known, links } = this;
    const records = (await getFullProject(links.projectId)).script;
    await adopt(records, script, known.script, links);
    const serverId = links.serverIdOf(id);
    if (!withId(allParts(records), serverId)) throw new ApiError("响应格式错误");
    return serverId;
  }

  async #succeeds(step: () => Promise<void>): Promise<boolean> {
    const { length } = this.#failures;
    await step();
    return !this.#isCutOff && this.#failures.length === length;
  }

  /** Notes a failure instead of throwing, so that one refused record doesn't stop all others. */
  async #try({ what, place }: Subject, call: () => Promise<void>): Promise<void> {
    if (this.#isCutOff) return;
    try {
      this.#checkOwner();
      await call();
    } catch (cause) {
      const ending = cause instanceof NetworkError ? "异常" : "失败";
      const reason = messageOf(cause, "未知错误") + (place ? `（${place}）` : "");
      this.#failures.push({ text: `${what}更新${ending}: ${reason}`, cause });
    }
  }

  #throwFailures(outcome?: { stepsDone: number; isUnclear: boolean }): void {
    if (this.#failures.length === 0) return;
    const texts = this.#failures.slice(0, MOST_NAMED).map(({ text }) => text);
    const mayPass = this.#failures.some(({ cause }) => isPassing(cause));
    throw new Unfinished(texts.join("\n"), mayPass ? 503 : 400, outcome);
  }

  get #isCutOff(): boolean {
    return this.#failures.some(({ cause }) => cause instanceof NetworkError);
  }

  /**
   * Throws unless the script's owner is still signed in. The next call could otherwise go out in another
   * person's name.
   */
  #checkOwner(): void {
    session.insistOn(this.links.owner, "请重新打开剧本");
  }
}

const recordIdsOf = ({ characters, episodes }: ScriptModel): string[] =>
  [...characters, ...episodes, ...episodes.flatMap(({ scenes }) => scenes)].map(({ id }) => id);
