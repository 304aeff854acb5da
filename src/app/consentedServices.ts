/*
 * Starts the services that need consent under one shared scope, and ends that scope when consent
 * is withdrawn.
 */
import { Scope } from "../kernel/Scope";
import { reportActivation } from "../services/analytics/reportActivation";
import { appUser } from "../services/appUser";
import { launchIpRegion } from "../services/launchIpRegion";
import { ownBalance } from "../services/ownBalance";
import { orderTracker } from "../services/payment/orderTracker";
import { pushBinding } from "../services/push/PushBinding";
import { pushNotifications } from "../services/push/PushNotifications";
import { timesOfUse } from "../services/timesOfUse";
import { liveNews } from "../services/liveNews";
import { readSetting } from "../storage/settings";
import { checkInReminder } from "./checkInReminder";

const SERVICES = [
  appUser,
  liveNews,
  pushBinding,
  pushNotifications,
  timesOfUse,
  launchIpRegion,
  checkInReminder,
  ownBalance,
  orderTracker,
];

/**
 * Set only while the services run, so a second start does nothing.
 */
let running: Scope | undefined;

export function startConsentedServices(): void {
  // Consent is read again here, since it may have been withdrawn while the caller waited.
  if (running || !readSetting("privacyAccepted")) return;
  const scope = (running = new Scope());
  for (const service of SERVICES) service.start(scope);
  reportActivation();
}

export function stopConsentedServices(): void {
  running?.end();
  running = undefined;
  // Runs even if nothing was started, since a binding may be left from an earlier run.
  void pushBinding.revoke();
}
