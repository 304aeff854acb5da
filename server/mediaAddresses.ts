import type { FastifyInstance, FastifyRequest } from "fastify";
import { CAMPAIGN_PATH, campaignOrigin } from "./campaigns/createCampaignServer";
import { flawed } from "./Refusal";

const PATH = "/media/";
/** Matches names and IP addresses, with a port or without. Some old clients name no host. */
const HOST = /^[\w.:[\]-]{0,260}$/;

/** Stored as paths, media addresses stay right when the server's host changes. */
export function completeMediaAddresses(app: FastifyInstance): void {
  // The host stands in each media address of an answer, so a strange or long one would take seconds.
  app.addHook("onRequest", async ({ host }) => {
    if (!HOST.test(host)) throw flawed("strange host");
  });
  app.addHook("preValidation", async (request) => {
    const query = mediaAddresses(request).shorten(JSON.stringify(request.query));
    request.query = JSON.parse(query) as unknown;
  });
  app.addHook("onSend", async (request, reply, payload) => {
    const isJson = String(reply.getHeader("content-type")).startsWith("application/json");
    return isJson && typeof payload === "string"
      ? mediaAddresses(request).complete(payload)
      : payload;
  });
}

/**
 * Changes addresses in JSON, where they begin a text or a line of it: in an article, the address of a picture
 * is a line of its own.
 */
export function mediaAddresses(request: FastifyRequest) {
  const origin = `${request.protocol}://${request.host}`;
  return {
    shorten: (json: string) => replace(json, origin + PATH, PATH),
    complete: (json: string) =>
      replace(
        replace(json, PATH, origin + PATH),
        CAMPAIGN_PATH,
        campaignOrigin(request) + CAMPAIGN_PATH,
      ),
  };
}

const replace = (json: string, from: string, to: string): string =>
  json.replaceAll(`"${from}`, `"${to}`).replaceAll(`\\n${from}`, `\\n${to}`);
