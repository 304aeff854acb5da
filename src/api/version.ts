/*
 * Asks the server, without a login, about the app's latest version. If the reply has a
 * `version_list`, the first entry for Android counts; otherwise the fields are read from the reply
 * itself.
 */
import { isRecord, RecordReader } from "../kernel/RecordReader";
import { ApiError } from "./ApiError";
import { request } from "./request";
import { unquoted } from "./unquoted";

export interface AppUpdateInfo {
  readonly hasUpdate: boolean;
  readonly versionName: string;
  readonly versionCode: number;
  readonly content: string;
  readonly downloadUrl: string;
  readonly forceUpdate: boolean;
}

export async function fetchUpdateInfo(): Promise<AppUpdateInfo> {
  const reply = await request("GET", "/api/v1/version/info", { anonymous: true });
  // Without this, a reply that is no record would read as "no update" instead of failing.
  if (!isRecord(reply)) throw new ApiError("版本信息格式错误");
  const android = new RecordReader(reply)
    .list("version_list", (record) => record)
    .find((record) => record.text("platform") === "android");
  return readUpdateInfo(android ?? new RecordReader(reply));
}

function readUpdateInfo(record: RecordReader): AppUpdateInfo {
  return {
    hasUpdate: record.flag("has_update"),
    versionName: record.text("version_name"),
    versionCode: record.integer("version_code"),
    content: record.text("content"),
    downloadUrl: unquoted(record.text("downloadUrl")),
    forceUpdate: record.flag("force_update"),
  };
}
