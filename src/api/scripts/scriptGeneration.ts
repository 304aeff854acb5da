import { isRecord, readList, RecordReader } from "../../kernel/RecordReader";
import { ApiError } from "../ApiError";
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
  { projectId, once }: { projectId?: string | undefined; once?: string } = {},
): Promise<WrittenOutline> {
  const body = {
    user_input: userInput,
    auto_save: true,
    project_id: projectId && serverIdOf(projectId),
  };
  const reply = await generate("generate-outline", body, once);
  const written = part(reply, "outline");
  const created = reply.inner("created_entities");
  const outline = ScriptModel.fromMap(
    new RecordReader({
      ...written.source,
      id: created.filledText("project_id") ?? projectId,
      characters: withIds(written.value("characters"), created.texts("character_ids")),
      episodes: withIds(written.value("episodes"), created.texts("episode_ids")),
    }),
  );
  return { outline, notice: reply.filledText("message") };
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
  const [episode] = part(reply, "script").list("episodes", EpisodeModel.fromMap);
  if (!episode) throw new ApiError("响应格式错误");
  return { episode, areScenesCreated: reply.text("detail").includes("场景已自动创建") };
}

/** Has the AI plan the shots of a scene, which the server also saves. */
export async function generateSceneShots(sceneId: string, once?: string): Promise<ShotModel[]> {
  const reply = await generate("generate-scene-shots", { scene_id: serverIdOf(sceneId) }, once);
  if (!reply.value("shots")) throw new ApiError("响应格式错误");
  return reply.list("shots", ShotModel.fromMap);
}

/** Has the AI rewrite a script as told. The server doesn't save the result. */
export async function modifyScript(script: ScriptModel, instructions: string): Promise<Modified> {
  const reply = await generate("modify-script", {
    episode_id: serverIdOf(script.episodes[0]?.id ?? script.id),
    current_script: script.toMap(),
    modification_instructions: instructions,
    preserve_structure: true,
  });
  const changed = part(reply, "modified_script");
  const episodes = readList(changed.value("episodes"), ({ source }) => withScenes(source, script));
  return {
    script: ScriptModel.fromMap(new RecordReader({ ...changed.source, episodes })),
    message: reply.filledText("message"),
  };
}

/** A rewritten episode without a "scenes" field keeps its former scenes. An empty list removes them. */
function withScenes(episode: RecordReader["source"], { episodes }: ScriptModel): object {
  if (Array.isArray(episode.scenes)) return episode;
  const former = episodes.find(
    ({ id, episodeNumber }) => id === episode.id || episodeNumber === episode.episode_number,
  );
  return { ...episode, scenes: former?.scenes.map((scene) => scene.toMap()) };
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

function part(reply: RecordReader, name: string): RecordReader {
  if (!isRecord(reply.value(name))) throw new ApiError("响应格式错误");
  return reply.inner(name);
}

/** Gives each record its id. The server lists the ids separately, in the same order. */
function withIds(list: unknown, ids: string[]): object[] {
  return readList(list, ({ source }) => source).map((item, index) => ({ ...item, id: ids[index] }));
}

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
