/*
 * Shows who is signed in and lets the person sign in with another account. A tap on the second
 * card runs `addAccount`, which first warns of what signing out would lose and then opens the
 * login page. Nothing here ends the current login.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { loginPage } from "../../api/loginPage";
import { session } from "../../api/Session";
import { lossOnSignOut } from "../../chat/lossOnSignOut";
import { S } from "../../i18n/S";
import { OneAtATime } from "../../kernel/OneAtATime";
import { useEachVisit } from "../../kernel/PageContext";
import { CustomAvatar } from "../../media/CustomAvatar";
import { ownPhone } from "../../services/ownPhone";
import { ownProfile } from "../../services/ownProfile";
import { CardRow } from "../../ui/CardRow";
import { confirm } from "../../ui/confirm";
import { Icon } from "../../ui/Icon";
import { TitleBar } from "../../ui/TitleBar";
import styles from "./AccountPage.module.css";

export const SwitchAccountPage = observer(() => {
  // One runner for the page's lifetime; it covers the question as well as the login page, so both
  // count as one deed.
  const [login] = useState(() => new OneAtATime());
  useEachVisit(() => void ownProfile.refresh());
  // Until the profile is loaded the name is empty, and the card shows the phone number instead.
  const { name = "", avatarUrl = "" } = ownProfile.current ?? {};

  return (
    <main className={styles.page}>
      <TitleBar title={S.switchAccount} />
      {session.isAuthenticated && (
        <div className={styles.card} aria-current="true">
          <CardRow
            icon={<CustomAvatar url={avatarUrl} name={name} size={42} />}
            label={name || ownPhone()}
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
          onTap={() => void login.run(addAccount)}
        />
      </div>
      <p className={styles.hint}>登录其他账号后，当前账号将退出登录</p>
    </main>
  );
});

/**
 * Asks only if there is something to lose. With nobody signed in, or with no text from
 * `lossOnSignOut`, the login page opens at once; a "no" leaves everything as it was.
 */
async function addAccount(): Promise<void> {
  const { currentUser } = session;
  const text = currentUser && (await lossOnSignOut(currentUser.id));
  if (text && !(await confirm({ title: "登录其他账号？", text, confirmLabel: "继续" }))) return;
  await loginPage.open({});
}
