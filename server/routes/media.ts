import fastifyStatic from "@fastify/static";
import type { FastifyInstance } from "fastify";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { Fields } from "../Fields";
import { drawArt } from "../media/drawArt";
import { Refusal } from "../Refusal";

const MEDIA_FOLDER = fileURLToPath(new URL("../media", import.meta.url));
/** The folders whose files are served. All others hold code. */
const FOLDERS = ["clips", "covers", "films", "front-images", "pictures"];

const A_MONTH = "public, max-age=2592000";
const SIDE = { min: 16, max: 4096 };
/** A strip of scenery would take long to draw. */
const LONGEST_SHAPE = 2;
const LONGEST_TEXT = 200;

export function mediaRoutes(app: FastifyInstance): void {
  // Allows all origins, as the app draws these files on canvases even if it is served from elsewhere.
  app.addHook("onRequest", async (_request, reply) => {
    reply.header("access-control-allow-origin", "*").header("cache-control", A_MONTH);
  });

  app.get<{ Params: { "*": string } }>("/media/art/*", (request, reply) => {
    const text = /^(.+)\.svg$/s.exec(request.params["*"])?.[1];
    if (!text || text.length > LONGEST_TEXT) throw new Refusal(404, "图片不存在");
    const query = new Fields(request.query);
    const width = query.optionalInteger("w", SIDE) ?? 600;
    const height = query.optionalInteger("h", SIDE) ?? 600;
    const longest = LONGEST_SHAPE * Math.min(width, height);
    const size = { width: Math.min(width, longest), height: Math.min(height, longest) };
    return reply.type("image/svg+xml").send(drawArt(text, size));
  });

  for (const folder of FOLDERS)
    app.register(fastifyStatic, {
      root: join(MEDIA_FOLDER, folder),
      prefix: `/media/${folder}/`,
      // Only files that exist at the start get a route.
      wildcard: false,
      decorateReply: false,
      cacheControl: false,
    });

  app.get("/media/*", () => {
    throw new Refusal(404, "文件不存在");
  });
}
