/*
 * Produces pictures and videos, either from a free prompt or for a numbered shot in a scene, and
 * joins clips into the video of an episode. Input is turned into a `Work`, which `tasks` carries
 * out. Pictures are awaited with `prepare` and handed over by `deliver` inside `commit`, whereas
 * videos are submitted and answered with a task id at once. For shots, `footage` keeps the place,
 * the pictures and the choice among them.
 */
import type { FastifyInstance } from "fastify";
import type { Work } from "../generation/Assets";
import type { Backend } from "../Backend";
import { ok } from "../envelope";
import { Fields } from "../Fields";
import type { ShotPlace } from "../generation/ShotPlace";
import { commit } from "../honourRepeats";
import { sizeOfRatio } from "../media/sizeOfRatio";

const PROMPT = 5000;
const LINK = 2000;
const FACES = { count: 20, length: LINK };
const ID = 64;
const NUMBERS = { min: 0, max: 10_000 };
const SIDE = { min: 16, max: 4096 };
const PICTURES = { min: 1, max: 8 };
const PHOTO_COUNT = 4;
/**
 * Limits the text of a single photo. Base64 writes 3 bytes as 4 characters, so 28 MiB of text hold
 * about 21 MiB of picture. All photos of a request together must still fit into the body limit of
 * `PHOTOS`.
 */
const LONGEST_PHOTO = 28 * 1024 * 1024;
const IMAGES_PER_SHOT = 3;

/** Room for two photos of 10 MB each, which are a third longer as Base64. */
const PHOTOS = { bodyLimit: 30 * 1024 * 1024 };

export function shotRoutes(app: FastifyInstance, backend: Backend): void {
  const { footage, tasks, workshop } = backend;

  app.post("/api/v1/universal-ai/generate-image", PHOTOS, async (request, reply) => {
    const { id } = backend.caller(request);
    const body = new Fields(request.body);
    const prompt = body.text("prompt", PROMPT);
    const size = { width: body.integer("width", SIDE), height: body.integer("height", SIDE) };
    const count = body.integer("n", PICTURES);
    // Size and count appear twice: directly on the work, and again in `params`, where the count is
    // called `task_num`. A change to one has to reach the other.
    const work: Work = {
      type: "image",
      prompt,
      ...size,
      count,
      params: { ...size, task_num: count },
      // Only the page `/ai-photo` sends this field.
      form: body.optionalText("sequential_image_generation", 20) ? "/ai-photo" : "/scene-painting",
      strength: body.optionalShare("strength"),
    };
    // If the preparation fails, this line throws and `commit` isn't reached. `deliver` is called
    // inside the callback, so its effects belong to the committed step.
    const deliver = await tasks.prepare(id, work, photosIn(body));
    return commit(backend, reply, () => ok({ images: deliver().map(({ url }) => ({ url })) }));
  });

  app.post("/api/v1/universal-ai/generate-video", PHOTOS, (request) => {
    const { id } = backend.caller(request);
    const body = new Fields(request.body);
    const prompt = body.text("prompt", PROMPT);
    const ratio = body.text("ratio", 20);
    const params = {
      ratio,
      duration: body.integer("duration", { min: 1, max: 60 }),
      resolution: body.text("resolution", 20),
    };
    const { duration: seconds, resolution } = params;
    const work: Work = {
      type: "video",
      prompt,
      ...sizeOfRatio(ratio),
      count: 1,
      params,
      form: "/text-to-video",
      seconds,
      resolution,
    };
    // Each entry is an object with the same photo fields as the body of the picture route. An
    // entry can yield no photo, one or several, hence `flatMap`; `PHOTO_COUNT` limits the entries.
    const photos = (body.optionalList("images", PHOTO_COUNT) ?? []).flatMap((image) =>
      photosIn(new Fields(image)),
    );
    return ok({ task_id: tasks.submit(id, work, 0, photos).id });
  });

  app.post("/api/v1/ai/shot/generate-images", async (request, reply) => {
    const { id } = backend.caller(request);
    const body = new Fields(request.body);
    // Runs before the pictures are made, as the returned shot supplies the scene for `castIn` and
    // is the one that `addPictures` fills later.
    const shot = footage.remember(id, readPlace(body));
    const ratio = body.text("ratio", 20);
    const prompt = body.text("visual_description", PROMPT);
    const faces = facesIn(body);
    const params = { ratio, image_url: faces };
    // What `castIn` returns is spread last, so it wins over a field of the same name above it.
    const work: Work = {
      type: "image",
      prompt,
      ...sizeOfRatio(ratio),
      count: IMAGES_PER_SHOT,
      params,
      ...footage.castIn(id, shot.sceneId, prompt, faces),
    };
    const deliver = await tasks.prepare(id, work);
    // The pictures are delivered and attached to the shot in the same callback, so a shot gains no
    // pictures without the committed answer.
    return commit(backend, reply, () => {
      const images = deliver().map(({ url }) => url);
      footage.addPictures(id, shot, images, ratio);
      return ok({ generated_images: images.map((image_url) => ({ success: true, image_url })) });
    });
  });

  app.post("/api/v1/ai/shot/save-selected-image", (request) => {
    const { id } = backend.caller(request);
    // The values come from the query string although this is a POST; a body is ignored.
    const query = new Fields(request.query);
    const selected_image_url = query.text("selected_image_url", LINK);
    footage.choosePicture(id, readPlace(query), selected_image_url);
    return ok();
  });

  app.post("/api/v1/ai/shot/generate-video", (request) => {
    const { id } = backend.caller(request);
    const body = new Fields(request.body);
    const shot = footage.remember(id, readPlace(body));
    const ratio = body.optionalText("ratio", 20) ?? "";
    const prompt = body.optionalText("action_description", PROMPT) ?? "";
    const first = body.text("selected_image_url", LINK);
    // The chosen picture is passed both in `params` and as the first of `frames`. The route ends
    // before there is a video to attach, so the work itself carries the shot and its ratio.
    // Without a duration it lasts 5 seconds.
    const work: Work = {
      type: "video",
      prompt,
      ...sizeOfRatio(ratio),
      count: 1,
      params: { ratio, image_url: { first_frame: first } },
      shot: { ...shot, ratio },
      seconds: body.optionalInteger("duration", { min: 1, max: 60 }) ?? 5,
      frames: { first },
    };
    return ok({ task_id: tasks.submit(id, work).id });
  });

  app.post("/api/v1/oss/concat-videos", async (request, reply) => {
    const { id } = backend.caller(request);
    const { video_urls, ...query } = request.query as Record<string, unknown>;
    // If the query has a single address, `video_urls` is a text and not a list.
    const fields = new Fields({ ...query, video_urls: [video_urls].flat() });
    const clips = fields.texts("video_urls", { count: 100, length: LINK });
    // Joining goes through `tasks.run` under the caller's id and is finished before `commit`, so
    // the episode is never given an address for a video that failed to join.
    const output_url = await tasks.run(id, () => workshop.join(id, clips));
    return commit(backend, reply, () => {
      footage.finishEpisode(id, fields.text("episode_id", ID), {
        final_video_url: output_url,
        final_video_clips: clips,
      });
      return { code: 200, data: { output_url } };
    });
  });
}

/**
 * The list takes precedence: with `[a]` as the list and `b` as the single address, the result is
 * `[a]`. The single one counts only if the list is empty.
 */
function facesIn(body: Fields): string[] {
  const several = body.texts("reference_image_urls", FACES);
  const one = body.optionalText("reference_image_url", LINK);
  return several.length === 0 && one ? [one] : several;
}

/**
 * A single photo comes before those of the list, and `source` is read only if `image_base64` is
 * absent. The pattern cuts off the head of a data URL, so `data:image/png;base64,AAAA` becomes
 * `AAAA`; plain Base64 stays as it is.
 */
function photosIn(body: Fields): Buffer[] {
  const one =
    body.optionalText("image_base64", LONGEST_PHOTO) ?? body.optionalText("source", LONGEST_PHOTO);
  const several = body.texts("image_base64_list", { count: PHOTO_COUNT, length: LONGEST_PHOTO });
  return [...(one ? [one] : []), ...several].map((text) =>
    Buffer.from(text.replace(/^data:[^,]*,/, ""), "base64"),
  );
}

/**
 * Serves bodies and query strings alike, so a shot is named by the same two fields and limits in
 * each route that uses it.
 */
function readPlace(fields: Fields): ShotPlace {
  return {
    sceneId: fields.text("scene_id", ID),
    number: fields.integer("shot_number", NUMBERS),
  };
}
