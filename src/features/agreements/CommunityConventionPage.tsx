/*
 * Shows the community convention in the shared agreement layout, on its plain background.
 */
import { observer } from "mobx-react-lite";
import { S } from "../../i18n/S";
import { AgreementPage } from "./AgreementPage";
import { communityConvention } from "./texts/communityConvention";

export const CommunityConventionPage = observer(() => (
  <AgreementPage title={S.communityConvention} text={communityConvention} />
));
