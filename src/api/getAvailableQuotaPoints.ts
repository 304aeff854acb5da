/*
 * Reads the balance of points from the points record, asking for one entry because only
 * `available_quota` is used.
 */
import { RecordReader } from "../kernel/RecordReader";
import { ApiError } from "./ApiError";
import { request } from "./request";
import { wholePoints } from "./wholePoints";

export async function getAvailableQuotaPoints(): Promise<number> {
  const body = { page: 1, size: 1 };
  const record = new RecordReader(await request("POST", "/api/v1/user/limit/record", { body }));
  const quota = record.optionalNumber("available_quota");
  // A balance of 0 passes; only a missing one throws.
  if (quota === undefined) throw new ApiError("积分余额格式错误");
  return wholePoints(quota);
}
