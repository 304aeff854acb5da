import type { FastifyReply, FastifyRequest } from "fastify";
import { Refusal, refusalFrom } from "../Refusal";
import { escaped } from "../escaped";
import type { NamedPart } from "./ObjectStorage";

type Content = string | number | readonly Elements[] | Elements;
interface Elements {
  readonly [name: string]: Content;
}

/** Writes an element for each key of the object. A list repeats its element. */
export function xml(elements: Elements): string {
  return `<?xml version="1.0" encoding="UTF-8"?>\n${inner(elements)}`;
}

function inner(elements: Elements): string {
  return Object.entries(elements)
    .flatMap(([name, content]) =>
      [content].flat().map((each) => {
        const text = typeof each === "object" ? inner(each) : escaped(String(each));
        return `<${name}>${text}</${name}>`;
      }),
    )
    .join("");
}

export function namedPartsIn(text: string): NamedPart[] {
  const parts = text.matchAll(
    /<Part>\s*<PartNumber>(\d+)<\/PartNumber>\s*<ETag>(?:"|&quot;)?(\w+)(?:"|&quot;)?<\/ETag>\s*<\/Part>/g,
  );
  return [...parts].map(([, number, etag]) => ({ number: Number(number), etag: etag! }));
}

export function replyWithStorageError(
  error: unknown,
  request: FastifyRequest,
  reply: FastifyReply,
) {
  const { raw } = request;
  // An upload that breaks off is no error of the server, and nobody is left to hear the answer.
  const cause = raw.readableAborted ? new Refusal(400, "连接已断开", "RequestTimeout") : error;
  // Lets go of the bytes that nobody has read. The connection can't be used again before they are through.
  raw.resume();
  const { status, message, code = "InvalidRequest", details } = refusalFrom(cause, request);
  const Error = { Code: code, Message: message, ...(details as Elements) };
  return reply.code(status).type("application/xml").send(xml({ Error }));
}
