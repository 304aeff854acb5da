import { setAnalyticsPublicParams } from "../../api/analytics";
import { getDeviceModel } from "../../api/attribution";
import { environment } from "../../api/environment";
import { session } from "../../api/Session";
import type { Scope } from "../../kernel/Scope";
import { deviceHints } from "../../platform/deviceHints";
import { networkType } from "../../platform/networkType";
import { packageInfo } from "../../platform/packageInfo";

const app = { app_version: packageInfo.version, channel: environment.channel };

/** What every event tells about app, device and person; once the consent is gone, only about the app. */
export const analyticsPublicParams = {
  async start(scope: Scope): Promise<void> {
    scope.add(() => setAnalyticsPublicParams(() => app));
    const device = await readDevice();
    if (scope.ended) return;
    setAnalyticsPublicParams(() => ({
      ...app,
      ...device,
      network_type: networkType(),
      user_id: session.currentUser?.id,
    }));
  },
};

async function readDevice() {
  const { platform, platformVersion } = await deviceHints();
  return { device_model: await getDeviceModel(), os: platform, os_version: platformVersion };
}
