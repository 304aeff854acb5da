import { deviceHints } from "./deviceHints";
import { preferenceStore } from "./preferenceStore";
import { pushChannels } from "./pushChannels";

type Method = (args?: unknown) => unknown;

/** Stands in for an id of the phone, which browsers keep secret. */
function deviceId(name: string): string {
  const id = preferenceStore.getText(name) ?? crypto.randomUUID();
  preferenceStore.set(name, id);
  return id;
}

/** The query of the address with which the app was opened. The address may change soon after. */
const launchQuery = new URLSearchParams(globalThis.location?.search);

/** How a browser answers calls to the native shell. */
const CHANNELS: Record<string, Record<string, Method>> = {
  "nimbo/privacy_bridge": { privacyAccepted: () => null },
  "nimbo/deep_link_bridge": { consumeLaunchIntentLink: () => null },
  "nimbo/device_info": {
    getDeviceModel: async () => (await deviceHints()).model ?? "",
    getAndroidId: () => deviceId("device_id"),
  },
  "nimbo/oaid": { getOaid: () => deviceId("oaid") },
  "nimbo/oppo_track": { getTrackInfo: () => "" },
  "nimbo/ocean_convert": { reportRegister: () => null },
  // To try sharing without WeChat, store "missing" under the key "wechat" in `localStorage`.
  "nimbo/wechat": {
    isInstalled: () => preferenceStore.getText("wechat") !== "missing",
    /** "?wechat=" in the address stands for what WeChat hands over when it opens the app. */
    consumeLaunchPayload: () => launchQuery.get("wechat"),
  },
  ...pushChannels,
};

export class MethodChannel {
  readonly #name: string;

  constructor(name: string) {
    this.#name = name;
  }

  async invoke<T>(method: string, args?: unknown): Promise<T> {
    const answer = CHANNELS[this.#name]?.[method];
    if (!answer) throw new Error(`No implementation of ${method} on channel ${this.#name}`);
    return (await answer(args)) as T;
  }
}
