import { isRecord, RecordReader } from "../kernel/RecordReader";
import { ApiError, errorText } from "./ApiError";
import { findDeep, textOf } from "./findDeep";

/** Some servers answer an order only when its picture or video is finished. */
export const ORDER_TIMEOUT_MS = 320_000;

export function taskNumberIn(reply: unknown): string | undefined {
  return findDeep(reply, ["task_no"], textOf) ?? findDeep(reply, ["task_id"], textOf);
}

/** The failure of a call whose answer lacks what was asked for. */
export function emptyAnswer(reply: unknown, text: string): ApiError {
  const record = new RecordReader(reply);
  const isGood = record.flag("success") || record.integer("code") === 200;
  // The `message` of a good answer only says that the call succeeded.
  const reason = errorText(isGood ? { ...record.source, message: undefined } : reply);
  // Some servers tell only in words that a call succeeded.
  const isPraise = reason.includes("成功");
  return new ApiError(isPraise ? text : reason || text, undefined, reply);
}

export function readImages(record: RecordReader): readonly string[] {
  const images = record.value("images");
  const list = Array.isArray(images) ? images : [record.value("image")];
  return list
    .map((image) => (isRecord(image) ? image.url : image))
    .filter((url) => typeof url === "string")
    .filter((url) => url !== "" && url !== "null");
}
