/*
 * Shows the AI disclaimer in the warm variant of the shared agreement layout.
 */
import { observer } from "mobx-react-lite";
import { S } from "../../i18n/S";
import { AgreementPage } from "./AgreementPage";
import { aiDisclaimer } from "./texts/aiDisclaimer";

export const AiDisclaimerPage = observer(() => (
  <AgreementPage title={S.aiDisclaimer} text={aiDisclaimer} isWarm />
));
