import { RuleDocumentPage } from "../../ui/RuleDocumentPage";
import { rechargeAgreement } from "./rechargeAgreement";

export const RechargeAgreementPage = () => <RuleDocumentPage {...rechargeAgreement} />;
