import type { FastifyInstance, FastifyRequest } from "fastify";
import { CAMPAIGN_PATH, campaignOrigin } from "./campaigns/createCampaignServer";
import { flawed } from "./Refusal";

const PATH = "/media/";
/** The deepest nesting that a request may have, as thousands of levels would overflow the stack. */
const DEEPEST = 20;

/** Stored as paths, media addresses stay right when the server's host changes. */
export function translateMediaAddresses(app: FastifyInstance): void {
  app.addHook("preValidation", async (request) => {
    const { shorten } = mediaAddresses(request);
    request.body = shorten(request.body);
    request.query = shorten(request.query);
  });

  app.addHook("preSerialization", async (request, _reply, payload) =>
    mediaAddresses(request).complete(payload),
  );
}

export function mediaAddresses(request: FastifyRequest) {
  const origin = originOf(request);
  const campaigns = campaignOrigin(request);
  const shorten = eachLine((line) =>
    line.startsWith(origin + PATH) ? line.slice(origin.length) : line,
  );
  const complete = eachLine((line) => {
    if (line.startsWith(PATH)) return origin + line;
    return line.startsWith(CAMPAIGN_PATH) ? campaigns + line : line;
  });
  return {
    shorten: (sent: unknown) => mapTexts(sent, shorten, DEEPEST),
    // Without a limit, as replies may be nested deeper than requests.
    complete: (kept: unknown) => mapTexts(kept, complete, Infinity),
  };
}

const originOf = ({ protocol, host }: FastifyRequest) => `${protocol}://${host}`;

/** Changes each line by itself: in an article, the address of a picture is a line of its own. */
function eachLine(change: (line: string) => string) {
  return (text: string) => text.split("\n").map(change).join("\n");
}

function mapTexts(value: unknown, change: (text: string) => string, levels: number): unknown {
  if (levels < 0) throw flawed("nested too deep");
  if (typeof value === "string") return change(value);
  const map = (inner: unknown) => mapTexts(inner, change, levels - 1);
  if (Array.isArray(value)) return value.map(map);
  if (!isPlain(value)) return value;
  return Object.fromEntries(Object.entries(value).map(([key, inner]) => [key, map(inner)]));
}

function isPlain(value: unknown): value is object {
  if (typeof value !== "object" || value === null) return false;
  const prototype: unknown = Object.getPrototypeOf(value);
  return prototype === null || Object.getPrototypeOf(prototype) === null;
}
