/*
 * Shows the lottery's rules by handing lotteryRules to the shared document page.
 */
import { RuleDocumentPage } from "../../../ui/RuleDocumentPage";
import { lotteryRules } from "./lotteryRules";

export const LotteryRulesPage = () => <RuleDocumentPage {...lotteryRules} />;
