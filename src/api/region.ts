import { requestRecord } from "./request";

const TIMEOUT_MS = 5000;

/** The province of this device's IP address; empty when unknown. */
export async function fetchCurrentProvince(): Promise<string> {
  const record = await requestRecord("GET", "/api/v1/geo/province", { timeoutMs: TIMEOUT_MS });
  return record.filledText("province", "region", "regionName") ?? "";
}
