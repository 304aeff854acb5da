/*
 * Draws a placeholder for a list without entries: icon and text, with an optional hint and room
 * for a button below.
 */
import type { ReactNode } from "react";
import { Icon, type IconName } from "../../../../ui/Icon";
import styles from "./ScriptPreview.module.css";

interface Props {
  icon: IconName;
  text: string;
  hint?: string;
  children?: ReactNode;
}

export const Empty = ({ icon, text, hint, children }: Props) => (
  <div className={styles.empty}>
    <Icon name={icon} size={32} />
    {text}
    {hint && <small>{hint}</small>}
    {children}
  </div>
);
