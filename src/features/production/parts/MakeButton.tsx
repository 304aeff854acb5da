/*
 * A button for starting something that takes a while. While busy it shows a spinner and the busy
 * label, and can't be pressed again, whatever `disabled` says.
 */
import type { ReactNode } from "react";
import { Icon, type IconName } from "../../../ui/Icon";
import { Spinner } from "../../../ui/Spinner";
import styles from "./tab.module.css";

interface Props {
  icon: IconName;
  isBusy: boolean;
  busyLabel?: string;
  isMain?: boolean;
  disabled?: boolean;
  onClick: () => void;
  children: ReactNode;
}

export function MakeButton({ icon, isBusy, busyLabel = "生成中...", isMain, ...rest }: Props) {
  return (
    <button
      type="button"
      className={isMain ? styles.main : styles.act}
      disabled={isBusy || rest.disabled}
      onClick={rest.onClick}
    >
      {isBusy ? <Spinner size={16} /> : <Icon name={icon} size={16} />}
      {isBusy ? busyLabel : rest.children}
    </button>
  );
}
