/*
 * Opens a festive reward dialog in which the figure counts from 0 up to `reward`, and whose button
 * leads to the lottery page. `show` returns the overlay's promise, so a caller can wait for its
 * end.
 */
import { pages } from "../../kernel/PageStack";
import { CountingFigure } from "../../ui/CountingFigure";
import { RewardDialog } from "../../ui/RewardDialog";
import treasure from "./assets/treasure.svg";
import styles from "./CheckInSuccessDialog.module.css";

export const CheckInSuccessDialog = {
  show: (reward: number) =>
    pages.openOverlay<void>(
      <RewardDialog
        title="签到成功"
        picture={treasure}
        isFestive
        dismissible
        buttonLabel="去抽奖"
        onButton={() => void pages.open("/lottery?source=1")}
      >
        <p className={styles.reward}>
          <strong>
            +<CountingFigure value={reward} from={0} />
          </strong>
          学识值
        </p>
      </RewardDialog>,
    ),
};
