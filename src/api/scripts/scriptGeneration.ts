import { isRecord, readList, RecordReader } from "../../kernel/RecordReader";
import { ApiError } from "../ApiError";
import { request } from "../request";
import { EpisodeModel } from "./EpisodeModel";
import { serverIdOf } from "./ScriptLinks";
import { ScriptModel } from "./ScriptModel";
import { ShotModel } from "./ShotModel";

/** The server answers when the text is written; nothing arrives before. */
const TIMEOUT_MS = 180_000;

/** A wire value. */
const MODEL = "doubao";

interface WrittenOutline {
  readonly outline: ScriptModel;
  /** What the person should know about it, such as that it is shorter than wished. */
  readonly notice: string | undefined;
}

interface Modified {
  /** Its title and those episodes that changed. */
  readonly script: ScriptModel;
  /** The server's own words about it, such as the answer to a question. */
  readonly message: string | undefined;
}

interface WrittenEpisode {
  readonly episode: EpisodeModel;
  /** Some servers keep the scenes at once, and say so. */
  readonly areScenesCreated: boolean;
}

/**
 * Writes a script's outline: its characters, and its episodes without scenes. Without a project the
 * server begins one with them; in an existing one it may keep them, or leave that to the next save.
 */
export async function generateOutline(
  userInput: string,
  { projectId, once }: { projectId?: string; once?: string } = {},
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

/** Writes the scenes of one episode that the server knows. It may keep them, or leave that to the next save. */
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

/** Plans the shots of a scene. The server keeps them with the scene. */
export async function generateSceneShots(sceneId: string, once?: string): Promise<ShotModel[]> {
  const reply = await generate("generate-scene-shots", { scene_id: serverIdOf(sceneId) }, once);
  if (!reply.value("shots")) throw new ApiError("响应格式错误");
  return reply.list("shots", ShotModel.fromMap);
}

/** Rewrites a script as told. The server keeps nothing of it until the script is saved. */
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

/** An episode that comes without scenes keeps its own; only an empty list takes them away. */
function withScenes(episode: RecordReader["source"], { episodes }: ScriptModel): object {
  if (Array.isArray(episode.scenes)) return episode;
  const former = episodes.find(
    ({ id, episodeNumber }) => id === episode.id || episodeNumber === episode.episode_number,
  );
  return { ...episode, scenes: former?.scenes.map((scene) => scene.toMap()) };
}

/** With a key in any case: the server may keep what it writes, and a browser may ask twice. */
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

/** The ids come apart from what they belong to, in the same order. */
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
