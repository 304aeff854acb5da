import { getBaseHeaders } from "../../api/getBaseHeaders";
import { environment } from "../../api/environment";
import { isRecord } from "../../kernel/RecordReader";

declare global {
  interface Window {
    /**
     * The reply to the request of the inline script that the build adds to `index.html`. Missing if that
     * script sent none, and on the development server.
     */
    firstReply?: Promise<Response>;
  }
}

export interface FirstCall {
  readonly path: string;
  readonly body: object;
}

export async function firstReply(call: FirstCall): Promise<unknown> {
  const response = await (window.firstReply ?? send(call));
  const reply: unknown = await response.json();
  if (!response.ok || !isRecord(reply) || reply.success === false) throw new Error("Refused");
  return reply.data;
}

function send({ path, body }: FirstCall): Promise<Response> {
  return fetch(new URL(path, environment.apiRootUrl), {
    method: "POST",
    headers: getBaseHeaders(),
    body: JSON.stringify(body),
    redirect: "error",
  });
}
