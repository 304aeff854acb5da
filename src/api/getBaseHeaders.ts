/*
 * Builds the JSON and channel headers, as a new object for each call.
 */
import { environment } from "./environment";

export function getBaseHeaders(): Record<string, string> {
  return { "Content-Type": "application/json", "X-Channel": environment.channel };
}
