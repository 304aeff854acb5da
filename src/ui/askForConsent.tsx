import { pages } from "../kernel/PageStack";
import { PrivacyAgreementDialog } from "./PrivacyAgreementDialog";

/** Whether the person agrees to the app's terms now. */
export async function askForConsent(): Promise<boolean> {
  return (await pages.openOverlay<boolean>(<PrivacyAgreementDialog />)) === true;
}
