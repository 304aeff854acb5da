import { getBaseHeaders } from "../../api/getBaseHeaders";
import { environment } from "../../api/environment";
import { isRecord } from "../../kernel/RecordReader";

declare global {
  interface Window {
    /** The call has gone out with the page itself, unless the page comes from the development server. */
    firstReply?: Promise<Response>;
  }
}

export interface FirstCall {
  readonly path: string;
  readonly body: object;
}

/** What the server gives for the page's first call, which is made before the app is there to do it. */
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
