/*
 * Opens a dismissible dialog saying that the 学识值 is too low for a draw, with a button that leads
 * to the check-in page.
 */
import { pages } from "../../../kernel/PageStack";
import coin from "../../../services/checkIn/assets/coin.svg";
import { RewardDialog } from "../../../ui/RewardDialog";

export const InsufficientBalanceDialog = {
  show: () =>
    pages.openOverlay<void>(
      <RewardDialog
        title="学识值不足"
        picture={coin}
        dismissible
        buttonLabel="去做任务"
        onButton={() => void pages.open("/check-in")}
      >
        <p>快去做任务获取更多学识值～</p>
      </RewardDialog>,
    ),
};
