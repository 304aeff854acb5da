import compress from "@fastify/compress";
import websocket from "@fastify/websocket";
import Fastify, { type FastifyInstance } from "fastify";
import { answerInTurn } from "./answerInTurn";
import { Backend } from "./Backend";
import { replyWithFailure } from "./envelope";
import { Refusal } from "./Refusal";
import { completeMediaAddresses } from "./mediaAddresses";
import { readBodies } from "./readBodies";
import { honourRepeats } from "./honourRepeats";
import { repeatInBackground } from "./inBackground";
import { hideOwnCalls } from "./ownCalls";
import { accountRoutes } from "./routes/account";
import { analyticsRoutes } from "./routes/analytics";
import { assetRoutes } from "./routes/assets";
import { checkInRoutes } from "./routes/checkIn";
import { commentRoutes } from "./routes/comments";
import { devRoutes } from "./routes/dev";
import { directMessageRoutes } from "./routes/directMessages";
import { divisionRoutes } from "./routes/divisions";
import { faceRoutes } from "./routes/faces";
import { followRoutes } from "./routes/follow";
import { generationRoutes } from "./routes/generation";
import { hostedLoginRoutes } from "./routes/hostedLogin";
import { identityRoutes } from "./routes/identities";
import { interactionRoutes } from "./routes/interactions";
import { liveRoutes } from "./routes/live";
import { loginRoutes } from "./routes/login";
import { lotteryRoutes } from "./routes/lottery";
import { mediaRoutes } from "./routes/media";
import { messageRoutes } from "./routes/messages";
import { orderRoutes } from "./routes/orders";
import { pointsRoutes } from "./routes/points";
import { postRoutes } from "./routes/posts";
import { projectRoutes } from "./routes/projects";
import { publishingRoutes } from "./routes/publishing";
import { pushRoutes } from "./routes/push";
import { scriptGenerationRoutes } from "./routes/scriptGeneration";
import { scriptMarketRoutes } from "./routes/scriptMarket";
import { scriptRecordRoutes } from "./routes/scriptRecords";
import { searchRoutes } from "./routes/search";
import { shotRoutes } from "./routes/shots";
import { storageRoutes } from "./routes/storage";
import { systemRoutes } from "./routes/system";
import { templateRoutes } from "./routes/templates";
import { facePictureRoutes } from "./routes/facePictures";
import { userRoutes } from "./routes/user";
import { versionRoutes } from "./routes/version";
import { addSamples } from "./sample/addSamples";
import { storeSampleAvatars } from "./sample/avatars";
import type { SmsListener } from "./people/SmsCodes";
import { openStore } from "./store";
import { isPage, pageFileFor, serveWebApp } from "./webApp";

const AREAS = [
  loginRoutes,
  hostedLoginRoutes,
  identityRoutes,
  userRoutes,
  accountRoutes,
  followRoutes,
  messageRoutes,
  directMessageRoutes,
  analyticsRoutes,
  pushRoutes,
  divisionRoutes,
  faceRoutes,
  scriptMarketRoutes,
  facePictureRoutes,
  storageRoutes,
  checkInRoutes,
  pointsRoutes,
  lotteryRoutes,
  orderRoutes,
  generationRoutes,
  shotRoutes,
  assetRoutes,
  templateRoutes,
  postRoutes,
  publishingRoutes,
  interactionRoutes,
  commentRoutes,
  searchRoutes,
  mediaRoutes,
  projectRoutes,
  scriptRecordRoutes,
  scriptGenerationRoutes,
  liveRoutes,
  versionRoutes,
  systemRoutes,
];

const BODY_LIMIT_BYTES = 1024 * 1024;
/** A longer frame ends the connection. */
const FRAME_LIMIT_BYTES = 256 * 1024;
const SETTLE_EVERY_MS = 1000;

export interface ServerOptions {
  /** The folder for the server's data. Without it, nothing is kept after a stop. */
  dataDir?: string;
  webRoot?: string;
  clock?: () => number;
  onSms?: SmsListener;
  /** How many SMS codes one IP address may ask for per hour. */
  codesPerHour?: number;
  /** How long the simulated script assistant and the reviews of new posts take at least. */
  thinkingMs?: number;
  /** The samples with which an empty database begins. With "people", these have no points. */
  samples?: "all" | "people" | "none";
  /** Adds the `/dev` calls, which open any account. */
  hasDevCalls?: boolean;
  hasOwnCalls?: boolean | undefined;
  /** Whether the published password opens the sample accounts. */
  hasSampleLogins?: boolean;
  trustedProxy?: string | undefined;
}

export function createServer(options: ServerOptions = {}): FastifyInstance {
  const { webRoot, clock = Date.now, samples = "all", hasOwnCalls = true } = options;
  const { onSms, thinkingMs, codesPerHour } = options;
  const store = openStore(options.dataDir);
  const backend = new Backend(store, clock, onSms, thinkingMs, codesPerHour);
  backend.hasSampleLogins = options.hasSampleLogins ?? true;
  if (samples !== "none") addSamples(backend, samples);

  const app = Fastify({
    bodyLimit: BODY_LIMIT_BYTES,
    trustProxy: options.trustedProxy ?? false,
    forceCloseConnections: true,
    frameworkErrors(error, request, reply) {
      // An address with a broken encoding leads to a page of the app, which says that it can't be opened.
      if (webRoot && isPage(request.method, request.url))
        reply.redirect(`/deep-link-bridge?rawLink=${encodeURIComponent(request.url)}`);
      else replyWithFailure(error, request, reply);
    },
  });
  app.addHook("onReady", () => backend.facePictures.storeAll());
  app.addHook("onReady", () => storeSampleAvatars(backend));
  app.addHook("onClose", async () => {
    await backend.screenwriter.close();
    store.close();
  });
  app.addHook("onRequest", async (_request, reply) => {
    reply.headers({ "x-content-type-options": "nosniff", "referrer-policy": "same-origin" });
  });
  app.addHook("onRequest", (request) => backend.faults.strike(request));
  app.addHook("onSend", (request) => backend.faults.loseAnswer(request));
  app.setErrorHandler(replyWithFailure);
  app.setNotFoundHandler((request, reply) => {
    if (webRoot && isPage(request.method, request.url))
      return reply.sendFile(pageFileFor(request.url, request.headers));
    throw new Refusal(404, "当前版本暂不支持此操作");
  });
  readBodies(app, backend);

  app.register(compress, { globalDecompression: false });
  // Otherwise many small frames in one packet would all be handled before anything else.
  const frames = { maxPayload: FRAME_LIMIT_BYTES, allowSynchronousEvents: false };
  app.register(websocket, { options: frames, preClose: dropSockets });
  app.after(() => answerInTurn(app));
  if (webRoot) serveWebApp(app, webRoot);
  honourRepeats(app, backend);
  if (!hasOwnCalls) hideOwnCalls(app, backend);
  settleInTime(app, backend);
  completeMediaAddresses(app);
  const areas = options.hasDevCalls ? [...AREAS, devRoutes] : AREAS;
  app.register(async (calls) => {
    calls.addHook("onRequest", async (_request, reply) => {
      reply.headers({ "cache-control": "no-store", date: new Date(clock()).toUTCString() });
    });
    for (const area of areas) calls.register(async (scope) => area(scope, backend));
  });
  return app;
}

/** Ends reviews and delivers orders, also for people who only wait for the news. */
function settleInTime(app: FastifyInstance, { store, reviews, orders }: Backend): void {
  function settle() {
    store.ifRoom(() => reviews.settle());
    store.ifRoom(() => orders.settle());
  }
  repeatInBackground(app, SETTLE_EVERY_MS, settle);
  app.addHook("preHandler", async () => settle());
}

/** Ends the sockets at once. Waiting for a sleeping browser to confirm would hold up the shutdown. */
function dropSockets(this: FastifyInstance, done: () => void): void {
  for (const socket of this.websocketServer.clients) socket.terminate();
  done();
}
