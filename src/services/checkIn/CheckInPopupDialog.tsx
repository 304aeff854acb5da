/*
 * Shows the check-in popup as an overlay and remembers, by user and by day, that it was closed
 * without being followed. `show` gives the info to `checkIn`, from which the popup reads, and then
 * waits for the overlay to end. The ways to the check-in page or the login end it with "followed";
 * any other end stores today's date. `wasDismissedToday` compares that stored date with the
 * current one.
 */
import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import type { CheckInInfo } from "../../api/checkIn";
import { session } from "../../api/Session";
import { bestEffort } from "../../kernel/bestEffort";
import { now } from "../../kernel/clock";
import { usePage } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { GStorage } from "../../storage/GStorage";
import { ownedKey } from "../../storage/owned";
import { CloseButton } from "../../ui/CloseButton";
import { Dialog } from "../../ui/Dialog";
import { formatDateTime } from "../../ui/format/formatDateTime";
import { Icon } from "../../ui/Icon";
import calendar from "./assets/calendar.svg";
import { CheckInButton } from "./CheckInButton";
import { checkIn } from "./CheckInController";
import { CheckInDays } from "./CheckInDays";
import styles from "./CheckInPopupDialog.module.css";

const dismissedOn = () => ownedKey("checkInAutoPopupDate", session.currentUser?.id);
/**
 * Keeps only the first 10 characters, the length of "yyyy-MM-dd", so that two times on the same
 * day compare as equal.
 */
const today = () => formatDateTime(new Date(now())).slice(0, "yyyy-MM-dd".length);

export const CheckInPopupDialog = {
  get wasDismissedToday(): boolean {
    return GStorage.localCache.get(dismissedOn()) === today();
  },

  async show(info: CheckInInfo): Promise<void> {
    // Comes before the overlay opens, so that the popup's first render already has this info.
    checkIn.take(info);
    const end = await pages.openOverlay<"followed">(<CheckInPopup />);
    // The key and the date are worked out after the overlay has ended, so a popup opened before
    // midnight and closed after it counts for the new day.
    if (end !== "followed") bestEffort(GStorage.localCache.put(dismissedOn(), today()));
  },
};

const CheckInPopup = observer(() => {
  const page = usePage();
  const { continuousDays, isCheckedInToday } = checkIn;
  useEffect(() => checkIn.follow(page.scope), [page]);

  async function goToCenter() {
    // Ends the overlay with "followed" before going anywhere, or `show` would note a dismissal. A
    // guest gets the login instead of the check-in page.
    pages.remove(page, "followed");
    if (session.isAuthenticated) await pages.open("/check-in");
    else await session.login();
  }

  return (
    <Dialog label="每日签到">
      <div className={styles.popup}>
        <header>
          <h1>{isCheckedInToday ? "今日已签到" : "每日签到"}</h1>
          <p>{continuousDays > 0 ? `已经连续签到${continuousDays}天` : "连签七天，领更多学识值"}</p>
          <img src={calendar} alt="" width={104} height={104} />
          <CloseButton size={20} />
        </header>
        <CheckInDays className={styles.days} />
        <CheckInButton onGuest={() => void goToCenter()} />
        <button type="button" className={styles.more} onClick={() => void goToCenter()}>
          签到中心
          <Icon name="chevronRight" size={16} />
        </button>
      </div>
    </Dialog>
  );
});
