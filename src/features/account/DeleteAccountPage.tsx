/*
 * Tells what deleting the account entails and starts the deletion on a tap. The work itself is
 * done by `deleteOwnAccount`; the button is disabled as long as the runner is busy.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { OneAtATime } from "../../kernel/OneAtATime";
import { Icon } from "../../ui/Icon";
import { TitleBar } from "../../ui/TitleBar";
import styles from "./AccountPage.module.css";
import { deleteOwnAccount } from "./deleteOwnAccount";

/**
 * Each text is also the key of its list item, so no two may be alike.
 */
const CONSEQUENCES = [
  "您的账户信息将被标记为注销状态",
  "您保存的材料和数据将被处理",
  "您的支付历史将被保留用于财务结算",
  "账号将无法登录和使用服务",
];

export const DeleteAccountPage = observer(() => {
  // Kept in state, since a new runner at each redraw would not know of a deletion under way.
  const [deletion] = useState(() => new OneAtATime());

  return (
    <main className={styles.page}>
      <TitleBar title="注销账号" />
      <div className={styles.text}>
        <p>我们将在15个工作日内完成注销工作，请保证账号内没有财务，否则会出现注销失败。</p>
        <h2>注销后将会：</h2>
        <ul>
          {CONSEQUENCES.map((text) => (
            <li key={text}>{text}</li>
          ))}
        </ul>
        <button
          type="button"
          className={styles.delete}
          disabled={deletion.isBusy}
          onClick={() => void deletion.run(deleteOwnAccount)}
        >
          <Icon name="delete" size={20} />
          确认注销
        </button>
      </div>
    </main>
  );
});
