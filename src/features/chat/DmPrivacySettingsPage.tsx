import { pages } from "../../kernel/PageStack";
import { Icon } from "../../ui/Icon";
import { TitleBar } from "../../ui/TitleBar";
import styles from "./DmPrivacySettingsPage.module.css";

export function DmPrivacySettingsPage() {
  return (
    <main className={styles.page}>
      <TitleBar title="隐私设置" />
      <button
        type="button"
        className={styles.row}
        onClick={() => void pages.open("/privacySetting/blacklist")}
      >
        黑名单
        <Icon name="chevronRight" size={18} />
      </button>
    </main>
  );
}
