import type { ReactNode } from "react";
import frame from "./frame.module.css";

/** News for those who can't see them. It stays, empty too: only what changes in it is read out. */
export function SpokenNews({ children }: { children: ReactNode }) {
  return (
    <p className={frame.spoken} role="status">
      {children}
    </p>
  );
}
