import { randomUUID } from "node:crypto";
import type { FastifyInstance } from "fastify";
import type { Backend } from "../Backend";
import { ok } from "../envelope";
import { Fields } from "../Fields";
import { pageOf } from "../pageOf";
import { Refusal } from "../Refusal";
import {
  characterDraft,
  episodeDraft,
  projectDraft,
  readEdition,
  sceneDraft,
} from "../scripts/scriptFields";

type ById = { Params: { id: string } };

const LONGEST_CHAT = 500_000;
const LONGEST_SCRIPT = 16 * 1024 * 1024;
const UUID = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/;
const MOST_MESSAGES = 2000;
const LONGEST_PROMPT = 5000;
const COVER_PIXELS = { min: 1, max: 4096 };

/** Scripts, node by node: projects with their characters, episodes and scenes. */
export function projectRoutes(app: FastifyInstance, backend: Backend): void {
  const { projects } = backend;

  app.get("/api/v1/projects/", (request) => {
    const page = pageOf(projects.of(backend.caller(request).id), new Fields(request.query));
    const items = page.items.map((project) => projects.summaryOf(project));
    return ok({ ...page, items, pages: Math.ceil(page.total / page.size) });
  });

  app.post("/api/v1/projects/", (request, reply) => {
    const caller = backend.caller(request);
    const draft = projectDraft(new Fields(request.body));
    if (!draft.title) throw new Refusal(400, "请填写剧本标题");
    const project = projects.add(caller.id, draft);
    return reply.code(201).send(ok(project));
  });

  app.get<ById>("/api/v1/projects/:id", (request) =>
    ok(projects.summaryOf(projects.find(backend.caller(request).id, request.params.id))),
  );

  app.get<ById>("/api/v1/projects/:id/full", (request) => {
    const project = projects.find(backend.caller(request).id, request.params.id);
    return ok({
      project,
      characters: projects.charactersOf(project),
      episodes: projects
        .episodesOf(project)
        .map((episode) => ({ ...episode, scenes: projects.scenesOf(episode) })),
    });
  });

  app.put<ById>("/api/v1/projects/:id", (request) => {
    const project = projects.find(backend.caller(request).id, request.params.id);
    return ok(projects.change(project, projectDraft(new Fields(request.body))));
  });

  /** The app's way to save: all that changed, new parts too, on top of the revision that it knows. */
  app.put<ById>("/api/v1/projects/:id/script", { bodyLimit: LONGEST_SCRIPT }, (request) => {
    const { id } = request.params;
    if (!UUID.test(id)) throw new Refusal(404, "剧本不存在");
    const edition = readEdition(new Fields(request.body));
    const { revision } = projects.save(backend.caller(request).id, id, edition);
    return ok({ revision });
  });

  app.delete<ById>("/api/v1/projects/:id", (request) => {
    projects.remove(projects.find(backend.caller(request).id, request.params.id));
    return ok();
  });

  app.post<ById>("/api/v1/projects/:id/dialog-history", (request) => {
    const project = projects.find(backend.caller(request).id, request.params.id);
    const messages = new Fields({ messages: request.body });
    messages.json("messages", LONGEST_CHAT);
    projects.change(project, { dialog_history: messages.list("messages", MOST_MESSAGES) });
    return ok();
  });

  app.post<ById>("/api/v1/projects/:id/generate-cover", (request) => {
    const project = projects.find(backend.caller(request).id, request.params.id);
    const body = new Fields(request.body);
    body.text("prompt", LONGEST_PROMPT);
    const width = body.integer("width", COVER_PIXELS);
    const height = body.integer("height", COVER_PIXELS);
    // A name of its own each time: whoever asks again wants another picture.
    const cover_image_url = `/media/art/cover-${randomUUID()}.svg?w=${width}&h=${height}`;
    projects.change(project, { cover_image_url });
    return ok({ cover_image_url });
  });

  app.post("/api/v1/characters/", (request, reply) => {
    const body = new Fields(request.body);
    const project = projects.find(backend.caller(request).id, body.text("project_id", 64));
    const character = projects.addCharacter(project, characterDraft(body));
    // The one creation whose reply has no envelope.
    return reply.code(201).send(character);
  });

  app.post("/api/v1/episodes/", (request, reply) => {
    const body = new Fields(request.body);
    const project = projects.find(backend.caller(request).id, body.text("project_id", 64));
    const episode = projects.addEpisode(project, episodeDraft(body));
    return reply.code(201).send(ok(episode));
  });

  app.put<ById>("/api/v1/episodes/:id", (request) => {
    const episode = projects.findEpisode(backend.caller(request).id, request.params.id);
    return ok(projects.changeEpisode(episode, episodeDraft(new Fields(request.body))));
  });

  app.post("/api/v1/scenes/", (request, reply) => {
    const body = new Fields(request.body);
    const episode = projects.findEpisode(backend.caller(request).id, body.text("episode_id", 64));
    return reply.code(201).send(ok(projects.addScene(episode, sceneDraft(body))));
  });

  app.put<ById>("/api/v1/scenes/:id", (request) => {
    const scene = projects.findScene(backend.caller(request).id, request.params.id);
    return ok(projects.changeScene(scene, sceneDraft(new Fields(request.body))));
  });
}
