/*
 * Shows the rules for points in the warm variant of the shared agreement layout.
 */
import { observer } from "mobx-react-lite";
import { S } from "../../i18n/S";
import { AgreementPage } from "./AgreementPage";
import { pointsRules } from "./texts/pointsRules";

export const PointsRulesPage = observer(() => (
  <AgreementPage title={S.pointsRules} text={pointsRules} isWarm />
));
