/*
 * Serves the campaign pages from a server of their own, whose port lies a fixed distance above the
 * app's. Pages and media are answered here directly, while the list of works is asked of the given
 * app through `inject`, without a network connection. The server is returned before it listens,
 * and closing it leaves the app open.
 */
import compress from "@fastify/compress";
import fastifyStatic from "@fastify/static";
import Fastify, { type FastifyInstance, type FastifyRequest } from "fastify";
import { fileURLToPath } from "node:url";
import { answerInTurn } from "../answerInTurn";
import { mediaRoutes } from "../routes/media";

const PAGES = fileURLToPath(new URL("pages", import.meta.url));

/** `VITE_LINK_ROOTS` in `.env` and in `scripts/dev.js` must match. */
const PORT_DISTANCE = 1000;

export const CAMPAIGN_PATH = "/activity/";

/**
 * With the app on port 3000, campaigns are on 4000.
 */
export const campaignPort = (port: number) => port + PORT_DISTANCE;

/** Empty if the server itself sent the request. */
export function campaignOrigin({ protocol, hostname, socket }: FastifyRequest): string {
  return socket.localPort ? `${protocol}://${hostname}:${campaignPort(socket.localPort)}` : "";
}

export function createCampaignServer(app: FastifyInstance): FastifyInstance {
  const server = Fastify({ forceCloseConnections: true });
  answerInTurn(server);
  server.register(compress);
  server.register(async (scope) => mediaRoutes(scope));
  server.register(fastifyStatic, {
    root: PAGES,
    prefix: CAMPAIGN_PATH,
    cacheControl: false,
    // Browsers may keep a copy but must ask before using it. The plugin's own header is turned off
    // above.
    setHeaders: (reply) => void reply.setHeader("cache-control", "no-cache"),
  });

  // The host ends up in addresses within the answers, so it must match the text replaced below.
  const ask = (url: string, payload: object) =>
    app.inject({ method: "POST", url, payload, headers: { host: "app" } });

  server.get("/activity/works", async (_request, reply) => {
    const tags = await ask("/api/v1/tag/list", {});
    const drama = tags.json().data?.items.find(({ name }: { name: string }) => name === "短剧");
    const works = await ask("/api/v1/newPost/tag/post/list", {
      type_list: [1, 2],
      content_type_list: ["VIDEO"],
      order_by: "hot",
      tag_id: drama?.tag_id,
      page: 1,
      size: 9,
    });
    // Leaves out the host, so that campaign pages load the sample pictures from this server.
    const answer = works.payload.replaceAll('"http://app/', '"/');
    return reply.code(works.statusCode).type("application/json").send(answer);
  });
  return server;
}
