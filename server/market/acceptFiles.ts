import type { FastifyInstance, FastifyRequest } from "fastify";
import { flawed } from "../Refusal";

/** Lets the routes of `app` take forms: their body is then the list of files in the form. */
export function acceptFiles(app: FastifyInstance, limitBytes: number): void {
  const options = { parseAs: "buffer", bodyLimit: limitBytes } as const;
  app.addContentTypeParser("multipart/form-data", options, filesIn);
}

async function filesIn(request: FastifyRequest, body: Buffer<ArrayBuffer>): Promise<Buffer[]> {
  const type = request.headers["content-type"] ?? "";
  const response = new Response(body, { headers: { "content-type": type } });
  const form = await response.formData().catch(() => {
    throw flawed("no form");
  });
  const files = [...form.values()].filter((value) => typeof value !== "string");
  return Promise.all(files.map(async (file) => Buffer.from(await file.arrayBuffer())));
}
