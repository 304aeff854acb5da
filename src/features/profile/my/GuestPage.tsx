/*
 * Stands in for the own profile before login. The whole card is one button that starts the login,
 * while the toolbar actions stay available and sharing asks for a login itself.
 */
import { session } from "../../../api/Session";
import { Icon } from "../../../ui/Icon";
import { TitleBar } from "../../../ui/TitleBar";
import { MyActions } from "./MyActions";
import styles from "./GuestPage.module.css";

export const GuestPage = ({ hasBack }: { hasBack: boolean }) => (
  <main className={styles.page}>
    <TitleBar title="我的" withoutBack={!hasBack}>
      <MyActions />
    </TitleBar>
    <button type="button" className={styles.card} onClick={() => void session.login()}>
      <span>
        <Icon name="person" size={32} />
      </span>
      登录后查看你的作品和资产
      <strong>登录</strong>
    </button>
  </main>
);
