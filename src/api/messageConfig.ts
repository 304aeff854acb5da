/*
 * Loads and saves the user's six push switches, translating between the server's names and the
 * fields used here. The server may wrap the switches in several ways, so a reply is first
 * unwrapped into one record. Saving sends the same names in one fixed shape, so a new switch has
 * to be added to both directions.
 */
import { isRecord, RecordReader } from "../kernel/RecordReader";
import { ApiError } from "./ApiError";
import { perform, request } from "./request";

export interface MessagePushConfig {
  readonly likeFavorite: boolean;
  readonly followed: boolean;
  readonly comment: boolean;
  readonly review: boolean;
  readonly aiGenerated: boolean;
  readonly upgrade: boolean;
}

export async function getMessageConfig(): Promise<MessagePushConfig> {
  const record = readSwitches(await request("GET", "/api/v1/user/message/config"));
  // A switch that the reply doesn't mention counts as on: `{"comment":"0"}` turns off comments and
  // leaves the other five on.
  const isOn = (name: string) => record.optionalFlag(name) ?? true;
  return {
    likeFavorite: isOn("like_favorite"),
    followed: isOn("followed"),
    comment: isOn("comment"),
    review: isOn("review"),
    aiGenerated: isOn("ai_generated"),
    upgrade: isOn("upgrade"),
  };
}

export async function updateMessageConfig(config: MessagePushConfig): Promise<void> {
  // Each save sends all six switches, so change a loaded config rather than building one from
  // scratch.
  const config_json = {
    like_favorite: config.likeFavorite,
    followed: config.followed,
    comment: config.comment,
    review: config.review,
    ai_generated: config.aiGenerated,
    upgrade: config.upgrade,
  };
  await perform("POST", "/api/v1/user/message/config/update", { body: { config_json } });
}

/** Reads the push switches. They are the reply itself, or nested in it as an object or as JSON text. */
function readSwitches(reply: unknown): RecordReader {
  const whole = new RecordReader(reply);
  const inner = whole.value("user_ge_tui_config");
  const record = isRecord(inner) ? new RecordReader(inner) : whole;
  const config = record.value("config_json");
  if (isRecord(config)) return new RecordReader(config);
  // Blank text would fail to parse, so the switches beside it are read instead.
  return typeof config === "string" && config.trim() ? new RecordReader(parse(config)) : record;
}

function parse(config: string): unknown {
  try {
    return JSON.parse(config);
  } catch {
    // Callers get an `ApiError` with a readable message instead of the `SyntaxError` of
    // `JSON.parse`.
    throw new ApiError("消息设置格式错误");
  }
}
