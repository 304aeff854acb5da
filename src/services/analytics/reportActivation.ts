import { trackOne } from "../../api/analytics";
import { GStorage } from "../../storage/GStorage";
import { AnalyticsEventName } from "./AnalyticsEventName";

const REPORTED = "analyticsActivateReported";

/** Counts the first use of the app on this device. Until the server has heard of it, each start tries again. */
export async function reportActivation(): Promise<void> {
  if (GStorage.setting.get(REPORTED) === true) return;
  try {
    await trackOne({ eventName: AnalyticsEventName.activate });
    await GStorage.setting.put(REPORTED, true);
  } catch {
    // The next start is early enough.
  }
}
