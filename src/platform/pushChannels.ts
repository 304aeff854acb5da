import { preferenceStore } from "./preferenceStore";
import { secureStore } from "./secureStore";

/** Makers of phones with their own push services, the preferred one first. */
export const PHONE_MAKERS = ["honor", "huawei", "vivo", "oppo", "xiaomi"] as const;

export type PhoneMaker = (typeof PHONE_MAKERS)[number];

/** To see the app as on a maker's phone, store the maker's name under this key. */
const MAKER = "push_maker";

/** Imitates a push service. Its token for this device stays the same until it is deleted. */
function pushService(name: string, isSupported: () => boolean) {
  const key = `push_token_${name}`;
  return {
    isSupported,
    async getToken() {
      const token = (await secureStore.read(key)) ?? crypto.randomUUID();
      await secureStore.write(key, token);
      return token;
    },
    deleteToken: () => secureStore.delete(key),
  };
}

/** The push services of the native shell, as a browser imitates them. */
export const pushChannels = {
  ...Object.fromEntries(
    PHONE_MAKERS.map((maker) => [
      `nimbo/${maker}_push`,
      pushService(maker, () => preferenceStore.getText(MAKER) === maker),
    ]),
  ),
  "nimbo/getui_push": pushService("getui", () => true),
};
