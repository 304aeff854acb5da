import { RuleNodeView } from "../../../ui/RuleNodeView";
import { TitleBar } from "../../../ui/TitleBar";
import styles from "./CheckInRulesPage.module.css";
import { checkInRules } from "./checkInRules";
import { knowledgeRules } from "./knowledgeRules";

const documents = { checkIn: checkInRules, knowledge: knowledgeRules };

export function CheckInRulesPage({ about }: { about: keyof typeof documents }) {
  const { title, effectiveDate, nodes } = documents[about];

  return (
    <main className={styles.page}>
      <TitleBar title={title} />
      <div className={styles.body}>
        <p className={styles.date}>生效日期：{effectiveDate}</p>
        <RuleNodeView nodes={nodes} />
      </div>
    </main>
  );
}
