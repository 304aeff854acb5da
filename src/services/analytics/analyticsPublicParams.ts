/*
 * Supplies the parameters that describe the app, the device and the person. Without consent only
 * the app's version and channel are given. The device is read once, and the supplier is set after
 * that has succeeded.
 */
import { setAnalyticsPublicParams } from "../../api/analytics";
import { getDeviceModel } from "../../api/attribution";
import { environment } from "../../api/environment";
import { session } from "../../api/Session";
import { deviceHints } from "../../platform/deviceHints";
import { networkType } from "../../platform/networkType";
import { packageInfo } from "../../platform/packageInfo";
import { readSetting } from "../../storage/settings";

const app = { app_version: packageInfo.version, channel: environment.channel };

export async function describeEvents(): Promise<void> {
  const device = await readDevice();
  // A function, not an object, so that consent, network and user are looked up whenever it is
  // called and follow later changes.
  setAnalyticsPublicParams(() =>
    readSetting("privacyAccepted")
      ? { ...app, ...device, network_type: networkType(), user_id: session.currentUser?.id }
      : app,
  );
}

async function readDevice() {
  const { platform, platformVersion } = await deviceHints();
  return { device_model: await getDeviceModel(), os: platform, os_version: platformVersion };
}
