/*
 * Shows a switch for each kind of notification to a signed-in person, and a login prompt to anyone
 * else. The outer page only chooses between the two; Switches makes the controller, so nothing is
 * loaded for a guest. Switches then draws a failure, a loading view or the rows from the
 * controller's state, and passes each change to its set method.
 */
import { observer } from "mobx-react-lite";
import type { MessagePushConfig } from "../../api/messageConfig";
import { session } from "../../api/Session";
import { usePageController, useReturn } from "../../kernel/PageContext";
import { CardRow } from "../../ui/CardRow";
import { LoadingView } from "../../ui/LoadingView";
import { LoginFirst } from "../../ui/LoginFirst";
import { LoadFailed } from "../../ui/NoData";
import { Switch } from "../../ui/Switch";
import { TitleBar } from "../../ui/TitleBar";
import { NotificationSettingsController } from "./NotificationSettingsController";
import styles from "./SettingsPage.module.css";

/**
 * The order here is the order on screen. The name is both the key read from the config and the one
 * that is saved.
 */
const ROWS: readonly (readonly [name: keyof MessagePushConfig, label: string])[] = [
  ["likeFavorite", "赞和收藏"],
  ["followed", "新增关注"],
  ["comment", "评论"],
  ["aiGenerated", "生成"],
  ["review", "审核"],
  ["upgrade", "版本更新"],
];

export const NotificationSettingsPage = observer(() => {
  // Also serves as the key of Switches, so a change of account mounts it anew and doesn't carry
  // one person's state over to the next.
  const personId = session.currentUser?.id;
  return (
    <main className={styles.page}>
      <TitleBar title="通知设置" />
      {personId ? <Switches key={personId} /> : <LoginFirst text="登录后设置通知" />}
    </main>
  );
});

const Switches = observer(() => {
  const settings = usePageController(() => new NotificationSettingsController());
  const { config, error } = settings;
  useReturn(() => settings.renew());
  // The error takes the place of the rows only while there is no config. With one at hand, the
  // switches stay.
  if (!config && error) return <LoadFailed error={error} onRetry={() => void settings.load()} />;
  if (!config) return <LoadingView />;

  return (
    <div className={styles.card}>
      {ROWS.map(([name, label]) => (
        <CardRow key={name} label={label}>
          <Switch
            label={label}
            checked={config[name]}
            onChange={(isOn) => void settings.set(name, isOn)}
          />
        </CardRow>
      ))}
    </div>
  );
});
