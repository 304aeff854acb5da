/*
 * Explains what a permission is for before the system asks for it. `show` opens the view as an
 * overlay, and each button removes that page with its answer, which settles the promise.
 */
import { usePage } from "../kernel/PageContext";
import { pages } from "../kernel/PageStack";
import { Dialog } from "./Dialog";
import { GradientButton } from "./GradientButton";
import styles from "./PermissionRationaleDialog.module.css";

interface Props {
  permission: string;
  usedBy: string;
  purpose: string;
}

export const PermissionRationaleDialog = {
  // Only an explicit `true` is consent. Closing without a value counts as a refusal.
  show: async (props: Props): Promise<boolean> =>
    (await pages.openOverlay(<RationaleView {...props} />)) === true,
};

function RationaleView({ permission, usedBy, purpose }: Props) {
  const page = usePage();
  const title = `${permission}使用说明`;
  // The keys are the visible labels, and their order here is the order of the rows.
  const rows = { 权限名称: permission, 使用功能: usedBy, 使用目的: purpose };

  return (
    <Dialog label={title} dismissible={false}>
      <div className={styles.content}>
        <h1>{title}</h1>
        <dl>
          {Object.entries(rows).map(([name, value]) => (
            <div key={name}>
              <dt>{name}：</dt>
              <dd>{value}</dd>
            </div>
          ))}
        </dl>
        <div className={styles.buttons}>
          <button type="button" onClick={() => pages.remove(page, false)}>
            取消
          </button>
          <GradientButton onClick={() => pages.remove(page, true)}>允许</GradientButton>
        </div>
      </div>
    </Dialog>
  );
}
