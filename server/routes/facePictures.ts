/*
 * Serves an uploaded face picture by its id, as a WebP copy if the request's place yields one, or
 * else as the stored original.
 */
import type { FastifyInstance } from "fastify";
import type { Backend } from "../Backend";
import { Refusal } from "../Refusal";
import { wishedPlace } from "../storage/wishedPlace";

export function facePictureRoutes(app: FastifyInstance, { facePictures, copies }: Backend): void {
  app.get<{ Params: { id: string } }>("/media/uploads/:id", async (request, reply) => {
    const { id } = request.params;
    const key = facePictures.keyOf(id);
    const place = wishedPlace(request);
    const copy = key && place && (await copies.of(key, place));
    // Looks again, as the picture may have lost this address meanwhile.
    if (!facePictures.keyOf(id)) throw new Refusal(404, "图片不存在");
    // A kept copy would outlive the address, which can stop working at any time.
    reply.header("cache-control", "no-store").header("x-content-type-options", "nosniff");
    if (copy) return reply.type("image/webp").send(copy);
    // Cannot be missing: nothing is awaited since `keyOf` last found it.
    const { type, size, bytes } = facePictures.get(id)!;
    return reply.type(type).header("content-length", size).send(bytes);
  });
}
