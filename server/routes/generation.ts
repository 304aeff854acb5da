/*
 * Answers the calls for generating pictures and videos: which models there are, what a work would
 * cost, handing one in, and asking how it went. Handing in returns a task number at once, and the
 * app then polls one of two status calls that describe the same task in different shapes. Tasks
 * are also settled in the background for as long as the server runs, and closed with it.
 */
import type { FastifyInstance, FastifyRequest } from "fastify";
import type { Backend } from "../Backend";
import { ok } from "../envelope";
import { Fields } from "../Fields";
import { IMAGE_MODELS, VIDEO_MODELS } from "../generation/generationModels";
import {
  readImagePrice,
  readImageWork,
  readVideoPrice,
  readVideoWork,
} from "../generation/generationRequests";
import { modelRecord } from "../generation/modelRecord";
import { repeatInBackground } from "../inBackground";
import { flawed } from "../Refusal";
import { FAILURE_TEXT } from "../generation/Tasks";

/** The API gives the price of a picture or video, and the points left for it, in hundredths of a point. */
export const QUOTA_PER_POINT = 100;
const SETTLE_EVERY_MS = 1000;

/**
 * Keyed by the state of a task. The other status call gives the same three states as words.
 */
const STATUS_CODES = { running: "0", done: "1", failed: "2" };

export function generationRoutes(app: FastifyInstance, backend: Backend): void {
  const { tasks, workshop } = backend;
  workshop.open(app);
  tasks.forgetUploads();
  app.addHook("onClose", () => tasks.close());
  // Restarts or gives up tasks even when nobody asks how they went.
  repeatInBackground(app, SETTLE_EVERY_MS, () => tasks.settle());

  app.get("/api/v1/config/limit", (request) => {
    // The result is not needed: this refuses requests that come without an account.
    backend.caller(request);
    return ok(
      modelsOf(request)
        .filter((model) => !model.isRetired)
        .map(modelRecord),
    );
  });

  app.get("/api/v1/config/limit/all", (request) => {
    backend.caller(request);
    // Includes the retired models, which the call above leaves out.
    return ok(modelsOf(request).map(modelRecord));
  });

  app.post("/api/v1/user/limit/image", (request) => {
    const caller = backend.caller(request);
    const cost = readImagePrice(new Fields(request.body));
    // A price of 3 points is answered as 300. It is asked for per caller, so two people need not
    // get the same one.
    return ok(tasks.priceFor(caller.id, "image", cost) * QUOTA_PER_POINT);
  });

  app.post("/api/v1/user/limit/video", (request) => {
    const caller = backend.caller(request);
    const cost = readVideoPrice(new Fields(request.body));
    return ok(tasks.priceFor(caller.id, "video", cost) * QUOTA_PER_POINT);
  });

  app.post("/api/v1/aimodel/image", (request) => {
    const caller = backend.caller(request);
    const body = new Fields(request.body);
    // The cost comes from the same reader as in the price call, so both rest on the same fields.
    // It is handed over in points, without the factor of 100 used in replies.
    const task = tasks.submit(caller.id, readImageWork(body), readImagePrice(body));
    return ok({ task_no: task.id });
  });

  app.post("/api/v1/aimodel/video", (request) => {
    const caller = backend.caller(request);
    const body = new Fields(request.body);
    const task = tasks.submit(caller.id, readVideoWork(body), readVideoPrice(body));
    return ok({ task_no: task.id });
  });

  app.get("/api/v1/aimodel/status", (request) => {
    const caller = backend.caller(request);
    // Looked up together with the caller's id, as a task number alone doesn't say whose task it
    // is.
    const task = tasks.find(caller.id, new Fields(request.query).text("task_no", 64));
    // `task_result` and `error_msg` are both null while the task runs, and at most one of them is
    // set later. The error is a fixed text, not the cause of this failure. The prompt is written
    // after the params, so it wins over a param of that name.
    return ok({
      task_no: task.id,
      task_status: STATUS_CODES[task.state],
      task_result: task.state === "done" ? "success" : null,
      asset_id_list: tasks.resultsOf(task).map(({ id, url, thumbnailUrl }) => ({
        asset_id: id,
        asset_url: url,
        thumbnail_url: thumbnailUrl,
      })),
      error_msg: task.state === "failed" ? FAILURE_TEXT : null,
      generation_params: { ...task.work.params, prompt: task.work.prompt },
    });
  });

  app.get<{ Params: { id: string } }>("/api/v1/ai/task/:id/status", (request) => {
    const task = tasks.find(backend.caller(request).id, request.params.id);
    const urls = tasks.resultsOf(task).map(({ url }) => url);
    // Undefined fields vanish from the JSON: `result_url` while there is no result, `images` for a
    // video, `error_message` unless the task failed. A picture task with several results gives the
    // first as `result_url` and the full list as `images`.
    return ok({
      task_id: task.id,
      status: { running: "processing", done: "completed", failed: "failed" }[task.state],
      progress: tasks.progressOf(task),
      result_url: urls[0],
      images: task.work.type === "image" ? urls : undefined,
      error_message: task.state === "failed" ? FAILURE_TEXT : undefined,
    });
  });
}

function modelsOf(request: FastifyRequest) {
  // "1" stands for videos and "2" for pictures; other values are refused, not answered with an
  // empty list.
  const type = new Fields(request.query).text("limit_type", 1);
  if (type === "1") return VIDEO_MODELS;
  if (type === "2") return IMAGE_MODELS;
  throw flawed("unknown limit_type");
}
