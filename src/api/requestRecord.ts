import { isRecord, RecordReader } from "../kernel/RecordReader";
import { ApiError } from "./ApiError";
import { request } from "./request";

/** As `request`, for calls whose answer means nothing unless it is an object. */
export async function requestRecord(...call: Parameters<typeof request>): Promise<RecordReader> {
  const payload = await request(...call);
  if (!isRecord(payload)) throw new ApiError("响应格式错误");
  return new RecordReader(payload);
}
