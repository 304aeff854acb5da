import { observer } from "mobx-react-lite";
import { session } from "../../api/Session";
import { useEachVisit } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { ownProfile } from "../../services/ownProfile";
import { CardRow } from "../../ui/CardRow";
import { TitleBar } from "../../ui/TitleBar";
import styles from "./AccountPage.module.css";

export const AccountSecurityPage = observer(() => {
  useEachVisit(() => void ownProfile.refresh());
  const profile = ownProfile.current;
  const phone = session.currentUser?.phone || profile?.phone;

  return (
    <main className={styles.page}>
      <TitleBar title="账号与安全" />
      <div className={styles.card}>
        <CardRow label="手机号">{phone || (profile && "未绑定")}</CardRow>
        <CardRow label="密码" onTap={() => void pages.open("/account/password")}>
          去重置
        </CardRow>
      </div>
    </main>
  );
});
