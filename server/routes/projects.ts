/*
 * Lets people list, read, save and delete their scripts, and have a cover painted for one. Each
 * route works under the caller's id, so a project is looked up by its owner and its id together.
 * Replies for the list and for saving share the same short form, which listed() builds. Painting a
 * cover takes time, so that route looks the project up before the work and again after it.
 */
import { randomUUID } from "node:crypto";
import type { FastifyInstance } from "fastify";
import type { Backend } from "../Backend";
import { ok } from "../envelope";
import { Fields } from "../Fields";
import { commit } from "../honourRepeats";
import { askedPage } from "../pageOf";
import { Refusal } from "../Refusal";
import { readEdition, WHOLE_SCRIPT } from "../scripts/scriptFields";

type ById = { Params: { id: string } };

/**
 * Accepts lower-case digits only, and the anchors leave no room for anything around the id.
 */
const UUID = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/;
const LONGEST_PROMPT = 5000;
const COVER_PIXELS = { min: 1, max: 4096 };

export function projectRoutes(app: FastifyInstance, backend: Backend): void {
  const { projects, marketScripts, tasks, workshop } = backend;

  app.get("/api/v1/projects/", (request) => {
    const asked = askedPage(new Fields(request.query));
    const { items, total } = projects.of(backend.caller(request).id, asked);
    return ok({ ...asked, items: items.map(listed), total, pages: Math.ceil(total / asked.size) });
  });

  app.get<ById>("/api/v1/projects/:id/full", (request) => {
    // Sends the whole script in one answer, with the scenes nested in their episodes.
    const project = projects.find(backend.caller(request).id, request.params.id);
    return ok({
      project,
      characters: projects.charactersOf(project),
      episodes: projects
        .episodesOf(project)
        .map((episode) => ({ ...episode, scenes: projects.scenesOf(episode) })),
    });
  });

  app.put<ById>("/api/v1/projects/:id/script", WHOLE_SCRIPT, (request) => {
    const { id } = request.params;
    // The client names the project in the path, so its id is checked for form before the body is
    // read. A malformed one gets the same 404 as a script that doesn't exist.
    if (!UUID.test(id)) throw new Refusal(404, "剧本不存在");
    const edition = readEdition(new Fields(request.body));
    return ok(listed(projects.save(backend.caller(request).id, id, edition)));
  });

  app.delete<ById>("/api/v1/projects/:id", (request) => {
    projects.remove(projects.find(backend.caller(request).id, request.params.id));
    return ok();
  });

  app.post<ById>("/api/v1/projects/:id/generate-cover", async (request, reply) => {
    const project = projects.find(backend.caller(request).id, request.params.id);
    const body = new Fields(request.body);
    const prompt = body.text("prompt", LONGEST_PROMPT);
    const width = body.integer("width", COVER_PIXELS);
    const height = body.integer("height", COVER_PIXELS);
    const work = { type: "image", prompt, width, height, count: 1, params: {} } as const;
    // Each call gets a new name, since somebody who asks again wants another picture.
    const [cover] = await tasks.run(project.user_id, () =>
      workshop.make(project.user_id, `cover-${randomUUID()}`, work),
    );
    const cover_image_url = cover!.url;
    // Runs only once the picture is there, and keeps the change and its reply in one step.
    return commit(backend, reply, () => {
      // Reads the script again, as it may have changed while the picture was painted.
      projects.change(projects.find(project.user_id, project.id), { cover_image_url });
      return ok({ cover_image_url });
    });
  });

  // Adds the market offer made from the project, if there is one. An offer that isn't public
  // leaves the field undefined, and JSON then drops it, so the client sees no difference from
  // having no offer.
  function listed(project: Parameters<typeof projects.summaryOf>[0]) {
    const offer = marketScripts.madeFrom(project.id, project.user_id);
    return {
      ...projects.summaryOf(project),
      market_script_id: offer?.isPublic ? offer.id : undefined,
    };
  }
}
