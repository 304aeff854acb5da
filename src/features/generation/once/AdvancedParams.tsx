/*
 * Draws a card whose button folds its children away; the caller holds the open state, and closed
 * children aren't rendered, so whatever they must remember belongs outside them.
 */
import type { ReactNode } from "react";
import { Icon } from "../../../ui/Icon";
import styles from "./AdvancedParams.module.css";

interface Props {
  isOpen: boolean;
  onToggle: (isOpen: boolean) => void;
  children: ReactNode;
}

export const AdvancedParams = ({ isOpen, onToggle, children }: Props) => (
  <div className={styles.card}>
    <button type="button" aria-expanded={isOpen} onClick={() => onToggle(!isOpen)}>
      <Icon name="settings" size={20} />
      高级参数
      <Icon name="chevronRight" size={18} />
    </button>
    {isOpen && <div className={styles.settings}>{children}</div>}
  </div>
);
