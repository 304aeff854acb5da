import { isRecord, RecordReader } from "../kernel/RecordReader";

const HEARTBEATS = ["ping", "pong", "heartbeat"] as const;
const LOGIN_ANSWERS = ["auth_ok", "auth_error"] as const;

type Kind = (typeof HEARTBEATS)[number] | (typeof LOGIN_ANSWERS)[number] | "other";

/** Takes a frame apart into what the connection itself must know and what it only passes on. */
export function readFrame(data: unknown): { kind: Kind; content: unknown } {
  const content = parsed(String(data));
  const word = isRecord(content)
    ? new RecordReader(content).filledText("type", "event", "action", "op")
    : String(content).trim();
  const known = [...HEARTBEATS, ...LOGIN_ANSWERS].find((kind) => kind === word?.toLowerCase());
  return { kind: known ?? "other", content };
}

function parsed(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}
