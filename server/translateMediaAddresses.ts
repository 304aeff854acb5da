import type { FastifyInstance, FastifyRequest } from "fastify";
import { CAMPAIGN_PATH, campaignOrigin } from "./campaigns/createCampaignServer";
import { flawed } from "./Refusal";

const PATH = "/media/";
/** Of what comes in: nobody needs as many levels, and thousands of them would end the stack. */
const DEEPEST = 20;

/**
 * Callers get and send whole addresses of our pictures and videos; inside they are paths, so that the
 * stored ones outlive a change of host or port. Callers get those of campaign pages likewise.
 */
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

/** The two ways between what is kept and what the maker of this request sends and gets. */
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
    // Without a limit: an answer may hold what came in within the limit, and more levels around it.
    complete: (kept: unknown) => mapTexts(kept, complete, Infinity),
  };
}

const originOf = ({ protocol, host }: FastifyRequest) => `${protocol}://${host}`;

/** An article has its pictures as addresses on lines of their own. */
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

/** Bytes of a file, for one, are left alone. A parsed query has an empty object above it. */
function isPlain(value: unknown): value is object {
  if (typeof value !== "object" || value === null) return false;
  const prototype: unknown = Object.getPrototypeOf(value);
  return prototype === null || Object.getPrototypeOf(prototype) === null;
}
