import { RecordReader } from "../kernel/RecordReader";
import { ApiError } from "./ApiError";
import { perform, request } from "./request";

const PUSH_VENDORS = { honor: 1, huawei: 2, xiaomi: 4, oppo: 5, vivo: 6 } as const;

export interface PushIds {
  /** The device's id at the push service that works for phones of all makers. */
  geTuiCid?: string;
  vendorToken?: { vendor: keyof typeof PUSH_VENDORS; token: string };
}

/** Secrets of the push account: never to be logged or stored. */
interface GetuiClientCredentials {
  readonly appId?: string;
  readonly appKey: string;
  readonly appSecret: string;
}

/** Tells the server where this device gets its pushes. */
export async function initHome({ geTuiCid, vendorToken }: PushIds): Promise<void> {
  const body = {
    ge_tui_cid: geTuiCid,
    push_token: vendorToken?.token,
    vendor: vendorToken && PUSH_VENDORS[vendorToken.vendor],
  };
  await perform("POST", "/api/v2/home/init", { body });
}

export async function fetchGetuiConfig(): Promise<GetuiClientCredentials> {
  const record = new RecordReader(await request("GET", "/api/v2/home/ge/tui"));
  const appId = record.filledText("app_id", "appId");
  const appKey = record.filledText("app_key", "appKey");
  const appSecret = record.filledText("app_secret", "appSecret");
  if (!appKey || !appSecret) throw new ApiError("个推凭证缺少 app_key / app_secret");
  return { appId, appKey, appSecret };
}
