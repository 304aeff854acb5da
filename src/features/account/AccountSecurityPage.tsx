import { observer } from "mobx-react-lite";
import { session } from "../../api/Session";
import { pages } from "../../kernel/PageStack";
import { CardRow } from "../../ui/CardRow";
import { TitleBar } from "../../ui/TitleBar";
import styles from "./AccountPage.module.css";

export const AccountSecurityPage = observer(() => (
  <main className={styles.page}>
    <TitleBar title="账号与安全" />
    <div className={styles.card}>
      <CardRow label="手机号">{session.currentUser?.phone || "未绑定"}</CardRow>
      <CardRow label="密码" onTap={() => void pages.open("/account/password")}>
        去重置
      </CardRow>
    </div>
  </main>
));
