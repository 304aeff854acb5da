/*
 * Opens the dialog that reveals the drawn prize; LotteryController calls it once the light has
 * stopped. The prize's type decides the button, the note and the way the prize is shown. A
 * physical one appears by name and leads to the support chat, while any other appears as an amount
 * counting up from 0, such as +50.
 */
import type { LotteryDrawResult } from "../../../api/lottery";
import { pages } from "../../../kernel/PageStack";
import treasure from "../../../services/checkIn/assets/treasure.svg";
import { openSupportChat } from "../../../services/openSupportChat";
import { CountingFigure } from "../../../ui/CountingFigure";
import { RewardDialog } from "../../../ui/RewardDialog";
import { PrizePicture } from "./PrizePicture";
import styles from "./PrizeResultDialog.module.css";

export const PrizeResultDialog = {
  show: ({ prize }: LotteryDrawResult) =>
    pages.openOverlay<void>(
      <RewardDialog
        title="手气不错呦～"
        picture={treasure}
        isFestive
        {...(prize.type === "physical"
          ? {
              buttonLabel: "联系客服",
              // Replaces the plain button, since a physical prize still has to be mailed.
              onButton: () => void openSupportChat(),
              note: "客服7个工作日内联系邮寄",
            }
          : { buttonLabel: "开心收下", note: "奖品已发放至你的账户" })}
      >
        <p className={styles.prize}>
          恭喜抽中奖品
          <PrizePicture className={styles.picture} name={prize.name} icon={prize.icon} />
          {prize.type === "physical" ? (
            <b>{prize.name}</b>
          ) : (
            <strong>
              +<CountingFigure value={prize.value} from={0} />
            </strong>
          )}
        </p>
      </RewardDialog>,
    ),
};
