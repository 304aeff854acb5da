import { observer } from "mobx-react-lite";
import { useState } from "react";
import type { CheckInInfo } from "../../api/checkIn";
import { session } from "../../api/Session";
import { usePage } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { Dialog } from "../../ui/Dialog";
import { GradientButton } from "../../ui/GradientButton";
import { Icon } from "../../ui/Icon";
import styles from "./CheckInPopupDialog.module.css";
import { CheckInPopupController } from "./CheckInPopupController";

/** What the dialog closes with when it leads on, rather than being waved off. */
const LED_ON = "led on";

export const CheckInPopupDialog = {
  /** Answers whether the person closed it without going on from there. */
  show: async (info: CheckInInfo) =>
    (await pages.openOverlay(<CheckInPopup info={info} />)) !== LED_ON,
};

const CheckInPopup = observer(({ info }: { info: CheckInInfo }) => {
  const page = usePage();
  const [controller] = useState(() => new CheckInPopupController(info));
  const { consecutiveDays, isCheckedIn, reward, days } = controller;

  async function goTo(route: string) {
    pages.remove(page, LED_ON);
    if (session.isAuthenticated) await pages.open(route);
    else await session.login();
  }

  return (
    <Dialog label="每日签到">
      <div className={styles.popup}>
        <header>
          <h1>{reward === undefined ? "每日签到" : "签到成功"}</h1>
          <p>{reward === undefined ? progressOf(consecutiveDays) : `+${reward} 学识值`}</p>
          <button type="button" aria-label="关闭" onClick={() => pages.remove(page)}>
            <Icon name="close" size={20} />
          </button>
        </header>
        <ol className={styles.days}>
          {days.map(({ day, reward: points, state }) => (
            <li key={day} data-state={state}>
              <span>{state === "done" ? <Icon name="check" size={20} /> : `+${points}`}</span>
              {state === "done" ? "已签到" : `第${day}天`}
            </li>
          ))}
        </ol>
        {reward !== undefined ? (
          <GradientButton onClick={() => void goTo("/lottery?source=1")}>去抽奖</GradientButton>
        ) : (
          <GradientButton
            busy={controller.busy}
            disabled={isCheckedIn}
            onClick={() =>
              void (session.isAuthenticated ? controller.checkIn() : goTo("/check-in"))
            }
          >
            {isCheckedIn ? "今日已签到" : "立即签到"}
          </GradientButton>
        )}
        <button type="button" className={styles.more} onClick={() => void goTo("/check-in")}>
          签到中心
          <Icon name="chevronRight" size={16} />
        </button>
      </div>
    </Dialog>
  );
});

const progressOf = (days: number) =>
  days > 0 ? `已经连续签到${days}天` : "连续签到七天，领更多学识值";
