import { observer } from "mobx-react-lite";
import { loginPage } from "../../api/loginPage";
import { session } from "../../api/Session";
import { S } from "../../i18n/S";
import { useEachVisit } from "../../kernel/PageContext";
import { CustomAvatar } from "../../media/CustomAvatar";
import { ownProfile } from "../../services/ownProfile";
import { CardRow } from "../../ui/CardRow";
import { Icon } from "../../ui/Icon";
import { TitleBar } from "../../ui/TitleBar";
import styles from "./AccountPage.module.css";

/** A login as somebody else takes the place of the present one. */
export const SwitchAccountPage = observer(() => {
  useEachVisit(() => void ownProfile.refresh());
  const { name = "", avatarUrl = "" } = ownProfile.current ?? {};

  return (
    <main className={styles.page}>
      <TitleBar title={S.switchAccount} />
      {session.isAuthenticated && (
        <div className={styles.card} aria-current="true">
          <CardRow
            icon={<CustomAvatar url={avatarUrl} name={name} size={42} />}
            label={name || session.currentUser?.phone}
          >
            <span className={styles.current}>
              <Icon name="check" size={20} />
            </span>
          </CardRow>
        </div>
      )}
      <div className={styles.card}>
        <CardRow
          icon={
            <span className={styles.add}>
              <Icon name="add" size={20} />
            </span>
          }
          label="添加账号"
          onTap={() => void loginPage.open({})}
        />
      </div>
      <p className={styles.hint}>登录其他账号后，当前账号将退出登录</p>
    </main>
  );
});
