import { environment } from "./environment";

/** What every call says about the app. */
export function getBaseHeaders(): Record<string, string> {
  return { "Content-Type": "application/json", "X-Channel": environment.channel };
}
