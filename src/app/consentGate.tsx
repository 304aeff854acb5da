/*
 * Keeps what needs consent from running until the stored "privacyAccepted" is true. If it is
 * already true at the start, the steps run at once; otherwise a dialog asks, and a refusal closes
 * the app. Later changes of the setting start or stop the services through the watcher.
 */
import { makeAutoObservable, when } from "mobx";
import { oppoTrack } from "../api/attribution";
import { bestEffort } from "../kernel/bestEffort";
import { pages } from "../kernel/PageStack";
import { MethodChannel } from "../platform/MethodChannel";
import { GStorage } from "../storage/GStorage";
import { describeEvents } from "../services/analytics/analyticsPublicParams";
import { readSetting } from "../storage/settings";
import { PrivacyAgreementDialog } from "../ui/PrivacyAgreementDialog";

const ASK_AFTER_MS = 500;
const SERVICES_AFTER_MS = 1000;

const loadServices = () => import("./consentedServices");

/** What may run only with the user's consent. Runs again if consent is withdrawn and given again. */
const CONSENT_STEPS: readonly (() => unknown)[] = [
  () => new MethodChannel("nimbo/privacy_bridge").invoke("privacyAccepted"),
  () => oppoTrack.fetchIfNeeded(),
  // Must come before the services, since it sets the fields that all analytics events share.
  describeEvents,
  async () => {
    // Leaves the first page a second of the network to itself.
    await new Promise((resolve) => setTimeout(resolve, SERVICES_AFTER_MS));
    (await loadServices()).startConsentedServices();
  },
];

/**
 * A page that needs no consent puts the question off until another page is on top.
 */
const needsConsent = () => !pages.isOutsideApp && !pages.topPage?.content.needsNoConsent;

class ConsentGate {
  /** Whether only `ClosedScreen` shows. */
  closed = false;

  constructor() {
    makeAutoObservable(this);
  }

  onInit(): void {
    GStorage.setting.watch("privacyAccepted", (accepted) => {
      if (accepted === true) this.start();
      else bestEffort(stopServices());
    });

    if (readSetting("privacyAccepted")) this.start();
    else when(needsConsent, () => setTimeout(() => void this.#askForConsent(), ASK_AFTER_MS));
  }

  async #askForConsent(): Promise<void> {
    // Consent may have been given during the delay, and the watcher has then started everything.
    if (readSetting("privacyAccepted")) return;
    await pages.openOverlay(<PrivacyAgreementDialog />);
    if (!readSetting("privacyAccepted")) this.close();
  }

  private start(): void {
    // Opens the app again if consent comes after a refusal.
    this.closed = false;
    bestEffort(startServices());
  }

  /**
   * A method of its own, since makeAutoObservable makes it an action, which a write after an await
   * needs.
   */
  private close(): void {
    this.closed = true;
  }
}

async function startServices(): Promise<void> {
  // Each step waits for the one before it, and a rejected one doesn't hold back the rest.
  for (const step of CONSENT_STEPS) await Promise.resolve(step()).catch(() => {});
}

async function stopServices(): Promise<void> {
  (await loadServices()).stopConsentedServices();
}

export const consentGate = new ConsentGate();
