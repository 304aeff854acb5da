import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { session } from "../../api/Session";
import { S } from "../../i18n/S";
import { pages } from "../../kernel/PageStack";
import { CustomAvatar } from "../../media/CustomAvatar";
import { ownProfile } from "../../services/ownProfile";
import { Icon } from "../../ui/Icon";
import { TitleBar } from "../../ui/TitleBar";
import styles from "./AccountPage.module.css";

/** A login as somebody else takes the place of the present one. */
export const SwitchAccountPage = observer(() => {
  useEffect(() => void ownProfile.refresh(), []);
  const { name = "", avatarUrl = "" } = ownProfile.current ?? {};

  return (
    <main className={styles.page}>
      <TitleBar title={S.switchAccount} />
      {session.isAuthenticated && (
        <div className={styles.card}>
          <div className={styles.row} aria-current="true">
            <CustomAvatar url={avatarUrl} name={name} size={42} />
            <span className={styles.label}>{name || session.currentUser?.phone}</span>
            <Icon name="check" size={20} />
          </div>
        </div>
      )}
      <div className={styles.card}>
        <button type="button" className={styles.row} onClick={() => void pages.open("/login")}>
          <span className={styles.add}>
            <Icon name="add" size={20} />
          </span>
          <span className={styles.label}>添加账号</span>
        </button>
      </div>
      <p className={styles.hint}>登录其他账号后，当前账号将退出登录</p>
    </main>
  );
});
