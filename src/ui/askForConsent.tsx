import { pages } from "../kernel/PageStack";
import { PrivacyAgreementDialog } from "./PrivacyAgreementDialog";

/** Asks the user to accept the terms, and tells whether they have. */
export async function askForConsent(): Promise<boolean> {
  return (await pages.openOverlay<boolean>(<PrivacyAgreementDialog />)) === true;
}
