/*
 * Shows the paid service agreement as a draft, with title and effective date passed separately.
 */
import { RuleDocumentPage } from "../../ui/RuleDocumentPage";
import { EFFECTIVE_DATE, paidServiceAgreement } from "./texts/paidServiceAgreement";

export const RechargeAgreementPage = () => (
  <RuleDocumentPage
    title="充值协议"
    effectiveDate={EFFECTIVE_DATE}
    isDraft
    nodes={paidServiceAgreement}
  />
);
