/*
 * Keeps the videos that people publish, in a collection of their own. A client can ask for a cover
 * first and then publish with it, or leave the cover out and have one chosen while publishing.
 * Removal takes a list of ids and works for the owner's videos alone, either for the whole list or
 * not at all.
 */
import { randomUUID } from "node:crypto";
import type { FastifyInstance } from "fastify";
import type { Backend } from "../Backend";
import { ok } from "../envelope";
import { Fields } from "../Fields";
import { coverOf } from "../media/clips";
import { Refusal } from "../Refusal";

const LINK = 2000;

/** An episode that its author has made public or keeps among their own posts. */
export interface PublishedVideo {
  readonly id: string;
  readonly accountId: string;
  readonly episodeId: string;
  readonly title: string;
  readonly description: string;
  readonly tags: readonly string[];
  readonly category: string;
  readonly isPublic: boolean;
  readonly videoUrl: string;
  readonly coverUrl: string;
  readonly createdAt: number;
}

export function videoPublishRoutes(app: FastifyInstance, backend: Backend): void {
  const videos = backend.store.collection<PublishedVideo>("published_videos");

  app.post("/api/v1/video/generate-cover", (request) => {
    // The account isn't used, but the call comes first so that the caller is settled before the
    // body is read.
    backend.caller(request);
    const videoUrl = new Fields(request.body).text("video_url", LINK);
    return ok({ cover_url: coverFor(videoUrl) });
  });

  app.post("/api/v1/video/publish", (request, reply) => {
    const { id: accountId } = backend.caller(request);
    const body = new Fields(request.body);
    const videoUrl = body.text("video_url", LINK);
    // The id, the owner and the time come from the server; the body can't set them.
    const video: PublishedVideo = {
      id: randomUUID(),
      accountId,
      episodeId: body.text("episode_id", 64),
      title: body.text("title", 100),
      description: body.optionalText("description", 5000) ?? "",
      tags: body.texts("tags", { count: 20, length: 50 }),
      category: body.text("category", 20),
      isPublic: body.flag("is_public", true),
      videoUrl,
      coverUrl: body.optionalText("cover_url", LINK) || coverFor(videoUrl),
      createdAt: backend.clock(),
    };
    videos.put(video);
    return reply.code(201).send(ok({ id: video.id }));
  });

  app.post("/api/v1/newPost/remove", (request) => {
    const { id } = backend.caller(request);
    const ids = new Fields(request.body).texts("post_id_list", { count: 100, length: 64 });
    // An unknown id gives undefined here, which equals no account id, so it drops out just as
    // another person's video does.
    const own = ids.filter((postId) => videos.get(postId)?.accountId === id);
    // One wrong id refuses the whole request: of three ids with two owned, 2 < 3 and nothing is
    // deleted. Missing and foreign videos get the same answer, which doesn't reveal that a foreign
    // one exists.
    if (own.length < ids.length) throw new Refusal(404, "作品不存在或已删除");
    backend.store.transaction(() => own.forEach((postId) => videos.delete(postId)));
    return ok();
  });
}

/** A picture from the video or, for videos from elsewhere, a drawn one. */
function coverFor(videoUrl: string): string {
  // A drawn cover gets a new random name on every call, so a client that wants to keep the one it
  // was shown has to send it back as cover_url.
  return coverOf(videoUrl) ?? `/media/art/cover-${randomUUID()}.svg?w=720&h=1280`;
}
