/*
 * Shows the app's name and version and leads to its legal texts. The version row doubles as the
 * button for an update check, and its text changes while `appUpdate` is checking.
 */
import { observer } from "mobx-react-lite";
import { S } from "../../i18n/S";
import { pages } from "../../kernel/PageStack";
import { packageInfo } from "../../platform/packageInfo";
import { appUpdate } from "../../services/update/appUpdate";
import logo from "../../ui/assets/logo-mark.svg";
import { CardRow } from "../../ui/CardRow";
import { TitleBar } from "../../ui/TitleBar";
import styles from "./AboutPage.module.css";

/**
 * Returns a handler, so calling it while the page is drawn opens nothing until the row is tapped.
 */
const open = (location: string) => () => void pages.open(location);

export const AboutPage = observer(() => {
  // A version of "1.2.0" is shown as "V1.2.0"; an empty one leaves the row blank instead of
  // showing a lone "V".
  const { version } = packageInfo;

  return (
    <main className={styles.page}>
      <TitleBar title="关于我们" />
      <div className={styles.column}>
        <header className={styles.header}>
          <img src={logo} alt="" width={60} height={60} />
          <h2>澜朵</h2>
          <p>灵感澜朵，创意无界</p>
        </header>
        <div className={styles.card}>
          <CardRow label="当前版本" onTap={() => void appUpdate.check()}>
            <span className={styles.version}>
              {appUpdate.isChecking ? "检查中..." : version && `V${version}`}
            </span>
          </CardRow>
          <CardRow label={S.serviceAgreement} onTap={open("/user_agreement")} />
          <CardRow label={S.privacyPolicy} onTap={open("/privacy_policy")} />
          <CardRow label={S.communityConvention} onTap={open("/about/community_convention")} />
          <CardRow label={S.aiDisclaimer} onTap={open("/about/ai_disclaimer")} />
        </div>
        <footer className={styles.rights}>
          <p>澜朵 版权所有</p>
          <p>© 2026 澜朵 保留所有权利</p>
        </footer>
      </div>
    </main>
  );
});
