import { deviceHints } from "./deviceHints";
import { preferenceStore } from "./preferenceStore";
import { pushChannels } from "./pushChannels";

type Method = (args?: unknown) => unknown;

const DEVICE_ID = "device_id";

/** Stands for the phone's own id: random, 64 bits, the same until the site's data is cleared. */
function deviceId(): string {
  const present = preferenceStore.getText(DEVICE_ID);
  if (present) return present;
  const bytes = crypto.getRandomValues(new Uint8Array(8));
  const fresh = Array.from(bytes, (byte) => byte.toString(16).padStart(2, "0")).join("");
  preferenceStore.set(DEVICE_ID, fresh);
  return fresh;
}

/** How a browser answers each call to the native shell. */
const CHANNELS: Record<string, Record<string, Method>> = {
  "nimbo/privacy_bridge": { privacyAccepted: () => null },
  "nimbo/deep_link_bridge": { consumeLaunchIntentLink: () => null },
  "nimbo/device_info": {
    getDeviceModel: async () => (await deviceHints()).model ?? "",
    getAndroidId: deviceId,
  },
  "nimbo/oaid": { getOaid: () => null },
  "nimbo/oppo_track": { getTrackInfo: () => null },
  "nimbo/ocean_convert": { reportRegister: () => null },
  // "missing" under this key shows the app as on a phone without WeChat.
  "nimbo/wechat": { isInstalled: () => preferenceStore.getText("wechat") !== "missing" },
  ...pushChannels,
};

/** A line to the native shell. */
export class MethodChannel {
  private readonly name: string;

  constructor(name: string) {
    this.name = name;
  }

  async invoke<T>(method: string, args?: unknown): Promise<T> {
    const answer = CHANNELS[this.name]?.[method];
    if (!answer) throw new Error(`No implementation of ${method} on channel ${this.name}`);
    return (await answer(args)) as T;
  }
}
