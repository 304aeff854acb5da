import { observer } from "mobx-react-lite";
import { session } from "../../api/Session";
import { pages } from "../../kernel/PageStack";
import { Icon } from "../../ui/Icon";
import { TitleBar } from "../../ui/TitleBar";
import styles from "./AccountPage.module.css";

export const AccountSecurityPage = observer(() => (
  <main className={styles.page}>
    <TitleBar title="账号与安全" />
    <div className={styles.card}>
      <div className={styles.row}>
        <span className={styles.label}>手机号</span>
        {session.currentUser?.phone || "未绑定"}
      </div>
      <button
        type="button"
        className={styles.row}
        onClick={() => void pages.open("/account/password")}
      >
        <span className={styles.label}>密码</span>
        <span className={styles.quiet}>去重置</span>
        <Icon name="chevronRight" size={18} />
      </button>
    </div>
  </main>
));
