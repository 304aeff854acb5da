import { makeAutoObservable } from "mobx";
import { OppoTrackService } from "../api/attribution";
import { pages } from "../kernel/PageStack";
import { MethodChannel } from "../platform/MethodChannel";
import { GStorage } from "../storage/GStorage";
import { readSetting } from "../storage/settings";
import { PrivacyAgreementDialog } from "../ui/PrivacyAgreementDialog";

/** Lets the first page show before the question covers it. */
const ASK_AFTER_MS = 500;
/** By then the first page has what it needs from the network. */
const SERVICES_AFTER_MS = 1000;

const loadServices = () => import("./consentedServices");

/** What may start only with the person's consent, in this order. Each step bears being run again. */
const CONSENT_STEPS: readonly (() => unknown)[] = [
  () => new MethodChannel("nimbo/privacy_bridge").invoke("privacyAccepted"),
  () => OppoTrackService.fetchIfNeeded(),
  async () => {
    await new Promise((resolve) => setTimeout(resolve, SERVICES_AFTER_MS));
    await (await loadServices()).startConsentedServices();
  },
];

/** Despite its name it leads nowhere: it keeps the gate between the app and everything that needs consent. */
class RouteService {
  /** The person refused, so the app is over; a browser can't close itself. */
  closed = false;

  constructor() {
    makeAutoObservable(this);
  }

  onInit(): void {
    GStorage.setting.watch("privacyAccepted", (accepted) => {
      if (accepted === true) void this.startConsented();
      else void this.stopConsented();
    });

    if (readSetting("privacyAccepted")) void this.startConsented();
    else setTimeout(() => void this.askForConsent(), ASK_AFTER_MS);
  }

  private async askForConsent(): Promise<void> {
    await pages.openOverlay(<PrivacyAgreementDialog />);
    if (!readSetting("privacyAccepted")) this.closeApp();
  }

  private async startConsented(): Promise<void> {
    if (!readSetting("privacyAccepted")) return;
    for (const step of CONSENT_STEPS) await Promise.resolve(step()).catch(() => {});
  }

  private async stopConsented(): Promise<void> {
    (await loadServices()).stopConsentedServices();
  }

  private closeApp(): void {
    this.closed = true;
  }
}

export const routeService = new RouteService();
