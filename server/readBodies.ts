import { setImmediate as nextRound, setTimeout as wait } from "node:timers/promises";
import { promisify } from "node:util";
import type { FastifyInstance, FastifyRequest } from "fastify";
import { closing } from "./answerInTurn";
import type { Backend } from "./Backend";
import { mediaAddresses } from "./mediaAddresses";
import { flawed } from "./Refusal";
import { ENDPOINT } from "./storage/ObjectStorage";

declare module "fastify" {
  interface FastifyContextConfig {
    /** The most values that the route's JSON may have, if more than usual. */
    mostValues?: number;
  }
}

type Done = (error: Error | null, body?: unknown) => void;

/** The longest body without a login is a batch of analytics events, to which browsers set this limit. */
const LONGEST_OF_GUESTS = 64 * 1024;
/** In bytes. Payments, logins, deletions and short messages are shorter. */
const FEW_WORDS = 4096;
const MOST_VALUES = 10_000;
/** A phone that has lost its line may never finish a body. */
const PATIENCE_MS = 5000;
/** Thousands of levels would overflow the stack. */
const DEEPEST = 20;

/** Reads bodies of JSON, but only after it is known that they aren't made to keep the server busy. */
export function readBodies(app: FastifyInstance, backend: Backend): void {
  /** The long body that each person is sending. Their next one waits for it, and others for neither. */
  const arriving = new Map<string, Promise<unknown>>();
  app.addHook("onRequest", async (request, reply) => {
    // The storage checks a signature instead of a login.
    if (request.url.startsWith(`${ENDPOINT}/`)) return;
    const length = lengthOf(request);
    if (length > FEW_WORDS) backend.storage.room.checkForText();
    if (length <= LONGEST_OF_GUESTS) return;
    const { id } = backend.caller(request);
    const former = arriving.get(id);
    const arrival = Promise.race([request.raw, reply.raw].map(closing));
    arriving.set(id, arrival);
    void arrival.then(() => arriving.get(id) === arrival && arriving.delete(id));
    await Promise.race([former, wait(PATIENCE_MS, undefined, { ref: false })]);
  });

  const parser = app.getDefaultJsonParser("error", "error");
  const parse = promisify((request: FastifyRequest, body: string, done: Done) => {
    void parser(request, body, done);
  });
  let turn = Promise.resolve();
  const read = async (request: FastifyRequest, body: string) => {
    // Clients also send this type without a body.
    if (body === "") return undefined;
    // Lets other requests through between two long bodies.
    if (body.length > LONGEST_OF_GUESTS) await (turn = turn.then(() => nextRound()));
    if (!isModest(body, request.routeOptions.config.mostValues)) throw flawed("too many values");
    return parse(request, mediaAddresses(request).shorten(body));
  };
  app.addContentTypeParser<string>("application/json", { parseAs: "string" }, read);
}

function lengthOf({ headers }: FastifyRequest): number {
  return headers["transfer-encoding"] ? Infinity : Number(headers["content-length"] ?? 0);
}

/** Counts without parsing, since parsing millions of values would take seconds. */
export function isModest(json: string, mostValues = MOST_VALUES): boolean {
  let [values, depth] = [1, 0];
  for (let at = 0; at < json.length; at++) {
    const sign = json[at];
    if (sign === '"') at = endOfText(json, at);
    else if (sign === "," || sign === "[" || sign === "{") values++;
    if (sign === "[" || sign === "{") depth++;
    else if (sign === "]" || sign === "}") depth--;
    if (values > mostValues || depth > DEEPEST) return false;
  }
  return true;
}

function endOfText(json: string, start: number): number {
  for (let at = json.indexOf('"', start + 1); at >= 0; at = json.indexOf('"', at + 1)) {
    let escapes = 0;
    while (json[at - 1 - escapes] === "\\") escapes++;
    if (escapes % 2 === 0) return at;
  }
  return json.length;
}
