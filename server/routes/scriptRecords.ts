/*
 * Creates, reads and changes the projects of a caller with their characters, episodes and scenes.
 * Each route follows the same path: find the caller, look up the record or its parent under the
 * caller's id, read a draft from the body, and let `projects` apply it. Creating and changing
 * share one draft reader for each kind of record, so a new limit or field there affects both.
 */
import type { FastifyInstance } from "fastify";
import type { Backend } from "../Backend";
import { ok } from "../envelope";
import { Fields } from "../Fields";
import {
  characterDraft,
  episodeDraft,
  projectDraft,
  readMessages,
  sceneDraft,
  WHOLE_SCRIPT,
} from "../scripts/scriptFields";

type ById = { Params: { id: string } };

/**
 * Limits ids sent in a body. Ids in the path don't pass through `Fields` and aren't measured by
 * it.
 */
const ID = 100;

export function scriptRecordRoutes(app: FastifyInstance, backend: Backend): void {
  const { projects } = backend;

  app.post("/api/v1/projects/", (request) => {
    const { id } = backend.caller(request);
    return ok(projects.add(id, projectDraft(new Fields(request.body))));
  });

  app.get<ById>("/api/v1/projects/:id", (request) =>
    ok(projects.find(backend.caller(request).id, request.params.id)),
  );

  app.put<ById>("/api/v1/projects/:id", (request) => {
    const project = projects.find(backend.caller(request).id, request.params.id);
    return ok(projects.change(project, projectDraft(new Fields(request.body))));
  });

  app.post<ById>("/api/v1/projects/:id/dialog-history", WHOLE_SCRIPT, (request) => {
    const project = projects.find(backend.caller(request).id, request.params.id);
    // The body is the bare list of messages, while `Fields` reads values by name. Wrapping the
    // list as `messages` gives the reader a name to ask for.
    const dialog_history = readMessages(new Fields({ messages: request.body }));
    // The posted list becomes the new history as it stands; nothing here joins it to earlier
    // messages, so the client has to send the full dialog.
    projects.change(project, { dialog_history });
    return ok();
  });

  app.post("/api/v1/characters/", (request) => {
    const { id } = backend.caller(request);
    const body = new Fields(request.body);
    // The parent is looked up before the draft is read, so for an unusable `project_id` the
    // request fails on that, whatever else is wrong in the body.
    const project = projects.find(id, body.text("project_id", ID));
    return ok(projects.addCharacter(project, characterDraft(body)));
  });

  app.post("/api/v1/episodes/", (request) => {
    const { id } = backend.caller(request);
    const body = new Fields(request.body);
    const project = projects.find(id, body.text("project_id", ID));
    return ok(projects.addEpisode(project, episodeDraft(body)));
  });

  app.put<ById>("/api/v1/episodes/:id", (request) => {
    const episode = projects.findEpisode(backend.caller(request).id, request.params.id);
    return ok(projects.changeEpisode(episode, episodeDraft(new Fields(request.body))));
  });

  app.post("/api/v1/scenes/", WHOLE_SCRIPT, (request) => {
    const { id } = backend.caller(request);
    const body = new Fields(request.body);
    const episode = projects.findEpisode(id, body.text("episode_id", ID));
    return ok(projects.addScene(episode, sceneDraft(body)));
  });

  app.put<ById>("/api/v1/scenes/:id", WHOLE_SCRIPT, (request) => {
    const scene = projects.findScene(backend.caller(request).id, request.params.id);
    return ok(projects.changeScene(scene, sceneDraft(new Fields(request.body))));
  });
}
