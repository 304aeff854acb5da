/*
 * Shows the privacy settings, a card with one row that leads to the blacklist.
 */
import { pages } from "../../kernel/PageStack";
import { CardRow } from "../../ui/CardRow";
import { TitleBar } from "../../ui/TitleBar";
import styles from "./DmPrivacySettingsPage.module.css";

export const DmPrivacySettingsPage = () => (
  <main className={styles.page}>
    <TitleBar title="隐私设置" />
    <div className={styles.card}>
      <CardRow label="黑名单" onTap={() => void pages.open("/privacySetting/blacklist")} />
    </div>
  </main>
);
