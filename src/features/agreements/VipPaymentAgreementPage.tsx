/*
 * Shows the paid service agreement in the warm agreement layout. AgreementPage takes no date, so
 * the heading and the effective date are put in front of the text as nodes.
 */
import { observer } from "mobx-react-lite";
import { S } from "../../i18n/S";
import { RuleHeading, RuleParagraph } from "../../ui/RuleNodeView";
import { AgreementPage } from "./AgreementPage";
import { EFFECTIVE_DATE, paidServiceAgreement } from "./texts/paidServiceAgreement";

const text = [
  RuleHeading("澜朵付费服务协议（含自动续费服务规则）"),
  RuleParagraph(`生效日期：${EFFECTIVE_DATE}`),
  ...paidServiceAgreement,
];

export const VipPaymentAgreementPage = observer(() => (
  <AgreementPage title={S.vipPaymentAgreement} text={text} isWarm />
));
