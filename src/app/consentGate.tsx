import { makeAutoObservable, when } from "mobx";
import { oppoTrack } from "../api/attribution";
import { bestEffort } from "../kernel/bestEffort";
import { pages } from "../kernel/PageStack";
import { MethodChannel } from "../platform/MethodChannel";
import { GStorage } from "../storage/GStorage";
import { describeEvents } from "../services/analytics/analyticsPublicParams";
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
  () => oppoTrack.fetchIfNeeded(),
  // Before anything is told of what the person does.
  describeEvents,
  async () => {
    await new Promise((resolve) => setTimeout(resolve, SERVICES_AFTER_MS));
    (await loadServices()).startConsentedServices();
  },
];

/** Neither looking at what somebody has shared needs consent, nor reading the terms. */
const needsConsent = () => !pages.isOutsideApp && !pages.topPage?.content.needsNoConsent;

/** The gate between the app and everything that needs consent. */
class ConsentGate {
  /** The person refused, so the app is over; a browser can't close itself. */
  closed = false;

  constructor() {
    makeAutoObservable(this);
  }

  /** The answer may come from any open tab, and counts for all. */
  onInit(): void {
    GStorage.setting.watch("privacyAccepted", (accepted) => {
      if (accepted === true) this.start();
      else bestEffort(stopServices());
    });

    if (readSetting("privacyAccepted")) this.start();
    else when(needsConsent, () => setTimeout(() => void this.#askForConsent(), ASK_AFTER_MS));
  }

  async #askForConsent(): Promise<void> {
    if (readSetting("privacyAccepted")) return;
    await pages.openOverlay(<PrivacyAgreementDialog />);
    if (!readSetting("privacyAccepted")) this.close();
  }

  private start(): void {
    this.closed = false;
    bestEffort(startServices());
  }

  private close(): void {
    this.closed = true;
  }
}

async function startServices(): Promise<void> {
  for (const step of CONSENT_STEPS) await Promise.resolve(step()).catch(() => {});
}

async function stopServices(): Promise<void> {
  (await loadServices()).stopConsentedServices();
}

export const consentGate = new ConsentGate();
