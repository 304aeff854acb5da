/*
 * Lays out a legal or rule text as a page: title bar, draft notice if wanted, effective date, then
 * the nodes, which `RuleNodeView` renders in the given order.
 */
import { DraftNotice } from "./DraftNotice";
import styles from "./RuleDocumentPage.module.css";
import { type RuleNode, RuleNodeView } from "./RuleNodeView";
import { TitleBar } from "./TitleBar";

export interface RuleDocument {
  readonly title: string;
  /**
   * Printed as it stands, so it must already be formatted for the reader.
   */
  readonly effectiveDate: string;
  readonly isDraft?: boolean;
  readonly nodes: readonly RuleNode[];
}

export function RuleDocumentPage({ title, effectiveDate, isDraft, nodes }: RuleDocument) {
  return (
    <main className={styles.page}>
      <TitleBar title={title} />
      <div className={styles.body}>
        {isDraft && <DraftNotice />}
        <p className={styles.date}>生效日期：{effectiveDate}</p>
        <RuleNodeView nodes={nodes} />
      </div>
    </main>
  );
}
