/*
 * Asks the screenwriter for outlines, episodes, planned shots and rewritten scripts, and stores
 * results through `projects` or `screenwriter.begin`. The slow call is awaited first. Storing then
 * happens in the callback handed to `commit`, so a call that fails leaves nothing behind from that
 * callback. Rewriting is the exception: it returns the new script without a `commit`, and the
 * client has to save it.
 */
import { setTimeout as wait } from "node:timers/promises";
import type { FastifyInstance } from "fastify";
import type { Backend } from "../Backend";
import { Fields } from "../Fields";
import { commit } from "../honourRepeats";
import { LONGEST_SCRIPT, WHOLE_SCRIPT } from "../scripts/scriptFields";

const LONGEST_REQUEST = 5000;

export function scriptGenerationRoutes(app: FastifyInstance, backend: Backend): void {
  const { screenwriter, projects } = backend;
  // Pauses only after the work, which could otherwise replace what people change during the pause.
  app.addHook("preSerialization", (_request, _reply, payload) =>
    wait(backend.thinkingMs, payload, { ref: false }),
  );

  app.post("/api/v1/script-generation/generate-outline", async (request, reply) => {
    const { id } = backend.caller(request);
    const body = new Fields(request.body);
    const wish = body.text("user_input", LONGEST_REQUEST);
    const projectId = body.optionalText("project_id", 64);
    const { outline, message } = await screenwriter.outline(id, wish, projectId);
    // The project, its characters and its episodes are created together, after the outline is
    // known. The answer repeats their ids, so the client can address the new records without
    // loading them first.
    return commit(backend, reply, () => {
      const { project, characters, episodes } = screenwriter.begin(id, outline, projectId);
      const created_entities = {
        project_id: project.id,
        character_ids: characters.map((character) => character.id),
        episode_ids: episodes.map((episode) => episode.id),
      };
      return { success: true, outline, created_entities, message };
    });
  });

  app.post("/api/v1/script-generation/generate-script", WHOLE_SCRIPT, async (request, reply) => {
    const { id } = backend.caller(request);
    const body = new Fields(request.body);
    const outline = body.inner("outline");
    // An outline without characters or episodes is accepted. Both fall back to an empty list, so
    // `told` is then the text `[]`.
    const cast = outline.optionalList("characters", 200) ?? [];
    const names = cast.map((character) => new Fields(character).optionalText("name", 100));
    const told = JSON.stringify(outline.optionalList("episodes", 10_000) ?? []);
    const episode = await screenwriter.writeEpisode(id, body.text("episode_id", 64), {
      names,
      told,
    });
    const answer = { success: true, script: { episodes: [episode] } };
    // Without the key, a late repeat of the request would replace newer scenes.
    if (!screenwriter.keepsAtOnce || !request.headers["idempotency-key"]) return answer;
    // Reached only if `keepsAtOnce` is set and the request has a key. The added `detail` tells the
    // client that its scenes are already stored, so it must not be sent on the earlier return.
    return commit(backend, reply, () => {
      // Finds the episode again, as it may have been deleted meanwhile.
      projects.replaceScenes(projects.findEpisode(id, episode.id), episode.scenes);
      return { ...answer, detail: "剧本生成成功，场景已自动创建" };
    });
  });

  app.post("/api/v1/script-generation/generate-scene-shots", async (request, reply) => {
    const { id } = backend.caller(request);
    const sceneId = new Fields(request.body).text("scene_id", 64);
    const shots = await screenwriter.planScene(id, sceneId);
    return commit(backend, reply, () => {
      // Finds the scene again, as it may have changed or been deleted meanwhile.
      projects.changeScene(projects.findScene(id, sceneId), { shots });
      return { success: true, shots };
    });
  });

  app.post("/api/v1/script-generation/modify-script", WHOLE_SCRIPT, async (request) => {
    backend.caller(request);
    const body = new Fields(request.body);
    const instructions = body.text("modification_instructions", LONGEST_REQUEST);
    // The script may be as long as `LONGEST_SCRIPT`, while the instructions stay within the 5000
    // of an ordinary request.
    const script = body.json("current_script", LONGEST_SCRIPT);
    const { script: modified_script, message } = await screenwriter.rewrite(script, instructions);
    return { success: true, modified_script, message };
  });
}
