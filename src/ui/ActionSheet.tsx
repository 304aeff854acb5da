/*
 * Shows a list of choices as a bottom sheet and gives the chosen value as a promise. Tapping a
 * choice removes the sheet's page with that value, while the cancel button removes it without one.
 */
import { S } from "../i18n/S";
import { usePage } from "../kernel/PageContext";
import { pages } from "../kernel/PageStack";
import styles from "./ActionSheet.module.css";
import { BottomSheet } from "./BottomSheet";

export interface Choice<Value> {
  /**
   * Also the React key, so it must be unique within a sheet.
   */
  label: string;
  /**
   * Shouldn't be undefined, which callers couldn't tell from cancelling.
   */
  value: Value;
  /** The URL of a small picture. */
  icon?: string;
  /** Shown in red. */
  isLoss?: boolean;
  isDisabled?: boolean;
}

interface Props {
  /**
   * Without it the sheet has no heading, and a general label names it for screen readers.
   */
  title?: string;
  choices: readonly Choice<unknown>[];
}

export const ActionSheet = {
  show: <Value,>(choices: readonly Choice<Value>[], title?: string): Promise<Value | undefined> =>
    pages.openOverlay(<ActionSheetView choices={choices} title={title} />),
};

function ActionSheetView({ title, choices }: Props) {
  // The sheet's own entry, so that a tap closes this sheet.
  const page = usePage();

  return (
    <BottomSheet label={title ?? "选择操作"}>
      <div className={styles.sheet}>
        {title && <h1>{title}</h1>}
        {choices.map(({ label, value, icon, isLoss, isDisabled }) => (
          <button
            key={label}
            type="button"
            data-loss={isLoss}
            disabled={isDisabled}
            onClick={() => pages.remove(page, value)}
          >
            {icon && <img src={icon} alt="" width={22} height={22} />}
            {label}
          </button>
        ))}
        <button type="button" className={styles.cancel} onClick={() => pages.remove(page)}>
          {S.cancel}
        </button>
      </div>
    </BottomSheet>
  );
}
