import { type ReactNode, useState } from "react";
import { Approach } from "../../ui/Approach";
import styles from "./ConversationRows.module.css";

const STEP = 50;

interface Props<Row> {
  rows: readonly Row[];
  children: (row: Row) => ReactNode;
}

/** Draws more rows only when the end comes near, since somebody may have thousands of conversations. */
export function ConversationRows<Row>({ rows, children }: Props<Row>) {
  const [drawn, setDrawn] = useState(STEP);
  return (
    <div className={styles.rows}>
      {rows.slice(0, drawn).map(children)}
      {drawn < rows.length && (
        <Approach key={drawn} reach="1500px" onSeen={() => setDrawn(drawn + STEP)} />
      )}
    </div>
  );
}
