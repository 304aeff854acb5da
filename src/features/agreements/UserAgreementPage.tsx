/*
 * Shows the user agreement in the shared agreement layout.
 */
import { AgreementPage } from "./AgreementPage";
import { userAgreement } from "./texts/userAgreement";

export const UserAgreementPage = () => <AgreementPage title="用户协议" text={userAgreement} />;
