import { isRecord, readList, RecordReader } from "../../kernel/RecordReader";
import { ApiError, errorText, isChinese } from "../ApiError";
import { request } from "../request";
import { EpisodeModel } from "./EpisodeModel";
import { serverIdOf } from "./ScriptLinks";
import { ScriptModel } from "./ScriptModel";
import { ShotModel } from "./ShotModel";

/** The server answers only when the whole text is written. */
const TIMEOUT_MS = 180_000;

const MODEL = "doubao";

interface WrittenOutline {
  readonly outline: ScriptModel;
  /** A remark for the person, such as that the outline is shorter than asked for. */
  readonly notice: string | undefined;
}

interface Modified {
  /** The rewritten script. It may have only the episodes that changed. */
  readonly script: ScriptModel;
  /** The assistant's remark, such as the answer to a question. */
  readonly message: string | undefined;
}

interface WrittenEpisode {
  readonly episode: EpisodeModel;
  /** Whether the server has already saved the scenes. */
  readonly areScenesCreated: boolean;
}

/**
 * Has the AI write an outline: characters, and episodes without scenes. Without a `projectId`, the server
 * creates a project for it.
 */
export async function generateOutline(
  userInput: string,
  projectId?: string,
): Promise<WrittenOutline> {
  const body = {
    user_input: userInput,
    auto_save: true,
    project_id: projectId && serverIdOf(projectId),
  };
  const reply = await generate("generate-outline", body);
  const written = part(reply, "outline");
  const created = reply.inner("created_entities");
  const outline = ScriptModel.fromMap(
    new RecordReader({
      ...written.source,
      id: created.filledText("project_id") ?? projectId,
      characters: withIds(written.value("characters"), created.value("character_ids")),
      episodes: withIds(written.value("episodes"), created.value("episode_ids")),
    }),
  );
  const episodes = outline.episodes.map((episode, index) =>
    episode.episodeNumber > 0 ? episode : episode.copyWith({ episodeNumber: index + 1 }),
  );
  return { outline: outline.copyWith({ episodes }), notice: reply.filledText("message") };
}

/** Has the AI write the scenes of an episode. Only some servers save them: see `areScenesCreated`. */
export async function generateEpisodeScript(
  episodeId: string,
  script: ScriptModel,
): Promise<WrittenEpisode> {
  const reply = await generate("generate-script", {
    episode_id: serverIdOf(episodeId),
    outline: outlineOf(script),
  });
  const written = part(reply, "script");
  const [episode] = readList([written.value("episodes", "episode")].flat(), EpisodeModel.fromMap);
  if (!episode) throw new ApiError("响应格式错误");
  return { episode, areScenesCreated: reply.text("detail").includes("场景已自动创建") };
}

/** Has the AI plan the shots of a scene, which the server also saves. */
export async function generateSceneShots(sceneId: string, once?: string): Promise<ShotModel[]> {
  const body = { scene_id: serverIdOf(sceneId) };
  const reply = await generate("generate-scene-shots", body, once).catch(explainRefusal);
  const shots = reply.list("shots", ShotModel.fromMap);
  if (shots.length === 0) throw new ApiError("响应格式错误");
  return shots;
}

/**
 * Has the AI rewrite a script as told. The server doesn't save the result. `knownId` is an episode that the
 * server has, or the script itself.
 */
export async function modifyScript(
  script: ScriptModel,
  instructions: string,
  knownId = script.episodes[0]?.id ?? script.id,
): Promise<Modified> {
  const reply = await generate("modify-script", {
    episode_id: serverIdOf(knownId),
    current_script: script.toMap(),
    modification_instructions: instructions,
    preserve_structure: true,
  }).catch(explainRefusal);
  const changed = part(reply, "modified_script");
  const episodes = changed.list("episodes", (episode) => episode);
  const isWhole = episodes.length >= script.episodes.length;
  const known = episodes.map((episode, index) =>
    withFormer(episode, script, isWhole ? script.episodes[index] : undefined),
  );
  return {
    script: ScriptModel.fromMap(new RecordReader({ ...changed.source, episodes: known })),
    message: reply.filledText("message"),
  };
}

/**
 * Gives a rewritten episode the id of its former version, which has the same number or title, or at least the
 * same `place`. Without a "scenes" field, it also keeps the former scenes. An empty list removes them.
 */
function withFormer(
  episode: RecordReader,
  { episodes }: ScriptModel,
  place: EpisodeModel | undefined,
): object {
  const number = episode.integer("episode_number", "episodeNumber");
  const title = episode.text("title");
  const former =
    episodes.find(({ id }) => id === episode.text("id")) ??
    (number > 0
      ? episodes.find(({ episodeNumber }) => episodeNumber === number)
      : (episodes.find((each) => each.title === title) ?? place));
  const scenes = Array.isArray(episode.value("scenes"))
    ? episode.value("scenes")
    : former?.scenes.map((scene) => scene.toMap());
  return { ...episode.source, id: former?.id, scenes };
}

/** Always sends a `once` key, since browsers may repeat a request by themselves. */
async function generate(
  call: string,
  body: object,
  once: string = crypto.randomUUID(),
): Promise<RecordReader> {
  const reply = await request("POST", `/api/v1/script-generation/${call}`, {
    body: { ...body, model_type: MODEL },
    timeoutMs: TIMEOUT_MS,
    once,
  });
  return new RecordReader(reply);
}

const REFUSALS = new Map([
  [403, "权限不足"],
  [404, "接口不存在"],
]);

/** Words a refusal for which the server gives no readable reason. */
function explainRefusal(failure: unknown): never {
  const { status, reply } = failure instanceof ApiError ? failure : {};
  const text = isChinese(errorText(reply)) ? undefined : REFUSALS.get(status ?? 0);
  throw text ? new ApiError(text, status, reply) : failure;
}

function part(reply: RecordReader, name: string): RecordReader {
  if (!isRecord(reply.value(name))) throw new ApiError("响应格式错误");
  return reply.inner(name);
}

/** Gives each record its id. The server lists the ids separately, in the same order, and may leave gaps. */
const withIds = (list: unknown, ids: unknown): unknown[] =>
  listIn(list).map((item, index) => isRecord(item) && { ...item, id: listIn(ids)[index] });

const listIn = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

function outlineOf({ title, description, genre, characters, episodes }: ScriptModel) {
  return {
    title,
    overview: description,
    genre,
    characters: characters.map(({ name, role, description: about }) => ({
      name,
      role,
      description: about,
    })),
    episodes: episodes.map((episode) => ({
      episode_number: episode.episodeNumber,
      title: episode.title,
      scenes: episode.scenes.map((scene) => ({
        scene_number: scene.sceneNumber,
        location: scene.location,
        time: scene.timeOfDay,
        description: scene.description,
        dialogues: scene.dialogues.map(({ characterName, content }) => ({
          character: characterName,
          line: content,
        })),
      })),
    })),
  };
}
