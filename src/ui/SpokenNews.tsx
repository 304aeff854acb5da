import type { ReactNode } from "react";
import frame from "./frame.module.css";

/**
 * Text for screen readers only. Render it even while it is empty: they read out only changes to an element
 * that is already there.
 */
export function SpokenNews({ children }: { children: ReactNode }) {
  return (
    <p className={frame.spoken} role="status">
      {children}
    </p>
  );
}
