import { environment } from "./environment";

/** The headers of every call, whether or not somebody is signed in. */
export function getBaseHeaders(): Record<string, string> {
  return { "Content-Type": "application/json", "X-Channel": environment.channel };
}
