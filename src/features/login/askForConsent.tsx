import { pages } from "../../kernel/PageStack";
import { PrivacyAgreementDialog } from "../../ui/PrivacyAgreementDialog";

export async function askForConsent(): Promise<boolean> {
  return (await pages.openOverlay<boolean>(<PrivacyAgreementDialog />)) === true;
}
