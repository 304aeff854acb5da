import { isRecord, type RecordReader } from "../kernel/RecordReader";
import { findDeep } from "./findDeep";

export function taskNumberIn(reply: unknown): string | undefined {
  return findDeep(reply, ["task_no"], readNumber) ?? findDeep(reply, ["task_id"], readNumber);
}

export function readImages(record: RecordReader): readonly string[] {
  const images = record.value("images");
  const list = Array.isArray(images) ? images : [record.value("image")];
  return list
    .map((image) => (isRecord(image) ? image.url : image))
    .filter((url) => typeof url === "string")
    .filter((url) => url !== "" && url !== "null");
}

function readNumber(value: unknown): string | undefined {
  return typeof value === "object" ? undefined : String(value);
}
