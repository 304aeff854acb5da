import { fetchGetuiConfig, type PushIds } from "../../api/push";
import { MethodChannel } from "../../platform/MethodChannel";
import { PHONE_MAKERS, type PhoneMaker } from "../../platform/pushChannels";

const channelOf = (service: PhoneMaker | "getui") => new MethodChannel(`nimbo/${service}_push`);

/** Gives this device's address with the maker's push service or, without one, with the common one. */
export async function registerForPushes(): Promise<PushIds> {
  for (const maker of PHONE_MAKERS) {
    const channel = channelOf(maker);
    if (!(await channel.invoke<boolean>("isSupported"))) continue;
    return { vendorToken: { vendor: maker, token: await channel.invoke<string>("getToken") } };
  }
  // Fetched anew each time, so that the account's secrets are never kept on the device.
  const credentials = await fetchGetuiConfig();
  return { geTuiCid: await channelOf("getui").invoke<string>("getToken", credentials) };
}

export async function deletePushTokens(): Promise<void> {
  const services = [...PHONE_MAKERS, "getui"] as const;
  await Promise.allSettled(services.map((service) => channelOf(service).invoke("deleteToken")));
}
