import compress from "@fastify/compress";
import Fastify, { type FastifyInstance } from "fastify";
import { Backend } from "./Backend";
import { replyWithFailure } from "./envelope";
import { Refusal } from "./Refusal";
import { honourRepeats } from "./repeats";
import { devRoutes } from "./routes/dev";
import { hostedLoginRoutes } from "./routes/hostedLogin";
import { loginRoutes } from "./routes/login";
import { messageRoutes } from "./routes/messages";
import { userRoutes } from "./routes/user";
import { addSamples } from "./sample/addSamples";
import type { SmsListener } from "./SmsCodes";
import { openStore } from "./store";
import { isPage, serveWebApp } from "./webApp";

const AREAS = [loginRoutes, hostedLoginRoutes, userRoutes, messageRoutes, devRoutes];

const BODY_LIMIT_BYTES = 1024 * 1024;

export interface ServerOptions {
  /** Where the state is kept; without it, in memory. */
  dataDir?: string;
  /** The built app, if it is to be served too. */
  webRoot?: string;
  clock?: () => number;
  onSms?: SmsListener;
}

export function createServer(options: ServerOptions = {}): FastifyInstance {
  const { dataDir, webRoot, clock = Date.now, onSms = () => {} } = options;
  const store = openStore(dataDir);
  const backend = new Backend(store, clock, onSms);
  addSamples(backend);

  const app = Fastify({
    bodyLimit: BODY_LIMIT_BYTES,
    forceCloseConnections: true,
    frameworkErrors: replyWithFailure,
  });
  app.addHook("onClose", async () => store.close());
  app.addHook("onRequest", (request) => backend.faults.strike(request.url));
  app.setErrorHandler(replyWithFailure);
  app.setNotFoundHandler((request, reply) => {
    if (webRoot && isPage(request.method, request.url)) return reply.sendFile("index.html");
    throw new Refusal(404, "接口不存在");
  });
  acceptEmptyJson(app);

  app.register(compress, { globalDecompression: false });
  if (webRoot) serveWebApp(app, webRoot);
  honourRepeats(app, backend);
  for (const area of AREAS) app.register(async (scope) => area(scope, backend));
  return app;
}

/** Clients name the type JSON even when they send no body. */
function acceptEmptyJson(app: FastifyInstance): void {
  const parse = app.getDefaultJsonParser("error", "error");
  app.addContentTypeParser("application/json", { parseAs: "string" }, (request, body, done) =>
    body === "" ? done(null, undefined) : parse(request, body as string, done),
  );
}
