/*
 * Picks one of two rule texts by the page's about prop and hands its fields to the shared
 * RuleDocumentPage.
 */
import { RuleDocumentPage } from "../../../ui/RuleDocumentPage";
import { checkInRules } from "./checkInRules";
import { knowledgeRules } from "./knowledgeRules";

const documents = { checkIn: checkInRules, knowledge: knowledgeRules };

export const CheckInRulesPage = ({ about }: { about: keyof typeof documents }) => (
  <RuleDocumentPage {...documents[about]} />
);
