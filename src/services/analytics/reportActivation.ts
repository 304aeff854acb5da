import { trackOne } from "../../api/analytics";
import { bestEffort } from "../../kernel/bestEffort";
import { GStorage } from "../../storage/GStorage";

const REPORTED = "analyticsActivateReported";

/** Reports the first use of the app on this device. If that fails, the next start tries again. */
export function reportActivation(): void {
  // Every open tab gets here when the person gives their consent.
  bestEffort(
    navigator.locks?.request(REPORTED, { ifAvailable: true }, async (lock) => {
      if (!lock || GStorage.setting.get(REPORTED) === true) return;
      await trackOne({ eventName: "activate" });
      await GStorage.setting.put(REPORTED, true);
    }),
  );
}
