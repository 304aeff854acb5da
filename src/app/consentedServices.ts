import { Scope } from "../kernel/Scope";
import { analyticsPublicParams } from "../services/analytics/analyticsPublicParams";
import { reportActivation } from "../services/analytics/reportActivation";
import { launchIpRegion } from "../services/launchIpRegion";
import { ownBalance } from "../services/ownBalance";
import { orderTracker } from "../services/payment/orderTracker";
import { pushBindingService } from "../services/push/PushBindingService";
import { pushNotifications } from "../services/push/PushNotifications";
import { userActivityService } from "../services/UserActivityService";
import { liveNews } from "../services/liveNews";
import { readSetting } from "../storage/settings";
import { checkInAutoPopupService } from "./CheckInAutoPopupService";

/** Each runs until the person takes the consent back, and follows logins by itself. */
const SERVICES = [
  liveNews,
  pushBindingService,
  pushNotifications,
  userActivityService,
  launchIpRegion,
  checkInAutoPopupService,
  ownBalance,
  orderTracker,
];

let running: Scope | undefined;

/** What runs already goes on undisturbed. */
export async function startConsentedServices(): Promise<void> {
  if (running || !readSetting("privacyAccepted")) return;
  const scope = (running = new Scope());
  for (const service of SERVICES) service.start(scope);
  await analyticsPublicParams.start(scope);
  if (!scope.ended) reportActivation();
}

export function stopConsentedServices(): void {
  running?.end();
  running = undefined;
  void pushBindingService.revoke();
}
