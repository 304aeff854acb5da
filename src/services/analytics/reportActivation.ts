import { trackOne } from "../../api/analytics";
import { bestEffort } from "../../kernel/bestEffort";
import { GStorage } from "../../storage/GStorage";
import { AnalyticsEventName } from "./AnalyticsEventName";

const REPORTED = "analyticsActivateReported";

/** Counts the first use of the app on this device. Until the server has heard of it, each start tries again. */
export function reportActivation(): void {
  // The consent starts every open tab, and one report is enough.
  bestEffort(
    navigator.locks?.request(REPORTED, { ifAvailable: true }, async (lock) => {
      if (!lock || GStorage.setting.get(REPORTED) === true) return;
      await trackOne({ eventName: AnalyticsEventName.activate });
      await GStorage.setting.put(REPORTED, true);
    }),
  );
}
