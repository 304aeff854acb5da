import type { FastifyInstance } from "fastify";
import type { Backend } from "../Backend";
import { Refusal } from "../Refusal";

export function facePictureRoutes(app: FastifyInstance, { facePictures }: Backend): void {
  app.get<{ Params: { id: string } }>("/media/uploads/:id", (request, reply) => {
    const picture = facePictures.get(request.params.id);
    if (!picture) throw new Refusal(404, "图片不存在");
    // The address may end, and no browser is to show the picture after that.
    reply.header("cache-control", "no-store");
    return reply
      .type(picture.type)
      .header("content-length", picture.size)
      .header("x-content-type-options", "nosniff")
      .send(picture.bytes);
  });
}
