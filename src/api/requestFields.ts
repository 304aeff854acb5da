import { isRecord, RecordReader } from "../kernel/RecordReader";
import { requestReply } from "./request";

/** For fields that may stand in "data" or beside it. A bare text counts as "data". */
export async function requestFields(
  ...call: Parameters<typeof requestReply>
): Promise<RecordReader> {
  const reply = await requestReply(...call);
  const whole = new RecordReader(isRecord(reply) ? reply : { data: reply });
  return whole.inner("data").or(whole);
}
