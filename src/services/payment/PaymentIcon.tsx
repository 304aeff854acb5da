/*
 * Draws a tick, a cross or an exclamation mark for the payment states listed in `LINES`, and a
 * plain ring for the others, such as "ordering", "waiting" and "overdue".
 */
import type { PaymentState } from "./Payment";
import styles from "./PaymentIcon.module.css";

const CROSS = "M27 27l18 18M45 27L27 45";
const NOTICE = "M36 22v18M36 50h.01";
const LINES = {
  paid: "M23 37.5l9 9 18-19",
  failed: CROSS,
  cancelled: CROSS,
  closed: NOTICE,
  handedOver: NOTICE,
};

export function PaymentIcon({ state }: { state: PaymentState }) {
  // False for a state without a line of its own, which leads to the ring below.
  const line = state in LINES && LINES[state as keyof typeof LINES];
  if (!line) return <span className={styles.ring} />;
  return (
    <svg className={styles.mark} data-state={state} viewBox="0 0 72 72" aria-hidden>
      <circle className={styles.halo} cx="36" cy="36" r="36" />
      <circle className={styles.disc} cx="36" cy="36" r="28" />
      <path className={styles.line} d={line} pathLength="1" />
    </svg>
  );
}
