/*
 * Serves the bytes of a stored upload by its id, or a 404 for an unknown id.
 */
import type { FastifyInstance } from "fastify";
import type { Backend } from "../Backend";
import { Refusal } from "../Refusal";

export function uploadRoutes(app: FastifyInstance, { uploads }: Backend): void {
  app.get<{ Params: { id: string } }>("/media/uploads/:id", (request, reply) => {
    const upload = uploads.get(request.params.id);
    if (!upload) throw new Refusal(404, "图片不存在");
    return reply
      .type(upload.type)
      .header("cache-control", "private, max-age=31536000, immutable")
      .header("x-content-type-options", "nosniff")
      .send(upload.bytes);
  });
}
