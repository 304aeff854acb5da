/*
 * Shows the phone number and the way to a new password, and refreshes the profile at each visit.
 * As long as neither a number nor a profile is known, the phone row stays empty rather than claim
 * that none is bound.
 */
import { observer } from "mobx-react-lite";
import { useEachVisit } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { ownPhone } from "../../services/ownPhone";
import { ownProfile } from "../../services/ownProfile";
import { CardRow } from "../../ui/CardRow";
import { TitleBar } from "../../ui/TitleBar";
import styles from "./AccountPage.module.css";

export const AccountSecurityPage = observer(() => {
  useEachVisit(() => void ownProfile.refresh());

  return (
    <main className={styles.page}>
      <TitleBar title="账号与安全" />
      <div className={styles.card}>
        <CardRow label="手机号">{ownPhone() || (ownProfile.current && "未绑定")}</CardRow>
        <CardRow label="密码" onTap={() => void pages.open("/account/password")}>
          去重置
        </CardRow>
      </div>
    </main>
  );
});
