import { preferenceStore } from "./preferenceStore";
import { secureStore } from "./secureStore";

/** Makers of phones with their own push services. */
export const PHONE_MAKERS = ["honor", "huawei", "vivo", "oppo", "xiaomi"] as const;

export type PhoneMaker = (typeof PHONE_MAKERS)[number];

/** To try a phone maker's push service, store its name, such as "huawei", under this key in `localStorage`. */
const MAKER = "push_maker";

/** Imitates a push service. */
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

export const pushChannels = {
  ...Object.fromEntries(
    PHONE_MAKERS.map((maker) => [
      `nimbo/${maker}_push`,
      pushService(maker, () => preferenceStore.getText(MAKER) === maker),
    ]),
  ),
  "nimbo/getui_push": pushService("getui", () => true),
};
