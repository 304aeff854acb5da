import { requestRecord } from "./requestRecord";

const TIMEOUT_MS = 5000;

/** The province that this device's address belongs to; empty when nobody knows. */
export async function fetchCurrentProvince(): Promise<string> {
  const record = await requestRecord("GET", "/api/v1/geo/province", { timeoutMs: TIMEOUT_MS });
  return record.filledText("province", "region", "regionName") ?? "";
}
