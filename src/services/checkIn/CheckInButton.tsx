/*
 * Shows today's check-in as a button and follows the shared controller's state. While that state
 * is unknown the button is busy, or offers to load again if loading has failed. A tap checks in
 * and then shows the reward; guests are told to register instead.
 */
import { observer } from "mobx-react-lite";
import { session } from "../../api/Session";
import { usePage } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { GradientButton } from "../../ui/GradientButton";
import { checkIn } from "./CheckInController";
import { CheckInSuccessDialog } from "./CheckInSuccessDialog";
import { tellGuestToRegister } from "./tellGuestToRegister";

interface Props {
  className?: string | undefined;
  onGuest: () => void;
}

export const CheckInButton = observer(({ className, onGuest }: Props) => {
  const page = usePage();

  async function tap() {
    // The controller lets guests check in as far as `canCheckIn` goes, so the button is enabled
    // for them and they must be turned aside here.
    if (!session.isAuthenticated) {
      tellGuestToRegister();
      return onGuest();
    }
    const reward = await checkIn.checkIn();
    // No reward means that the check-in failed or the person changed. The dialog is also left out
    // if another page has come on top during the wait.
    if (reward !== undefined && page === pages.top) await CheckInSuccessDialog.show(reward);
  }

  if (!checkIn.isKnown && checkIn.error !== undefined)
    return (
      <GradientButton className={className} onClick={() => void checkIn.refresh()}>
        加载失败，点击重试
      </GradientButton>
    );

  return (
    <GradientButton
      className={className}
      busy={checkIn.isBusy || !checkIn.isKnown}
      disabled={!checkIn.canCheckIn}
      onClick={() => void tap()}
    >
      {checkIn.isCheckedInToday ? "今日已签到" : "立即签到"}
    </GradientButton>
  );
});
