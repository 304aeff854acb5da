/*
 * Opens an overlay that confirms an exchange, with what was paid above what was gained.
 */
import { pages } from "../../../kernel/PageStack";
import coin from "../../../services/checkIn/assets/coin.svg";
import pointsCoin from "../../../ui/assets/points.svg";
import { CountingFigure } from "../../../ui/CountingFigure";
import { RewardDialog } from "../../../ui/RewardDialog";
import styles from "./ExchangeSuccessDialog.module.css";

export const ExchangeSuccessDialog = {
  // The points gained come first and the 学识值 paid second; both are plain numbers, so swapping them
  // would go unnoticed by the types. Only the gain counts up from 0, which draws the eye to it.
  show: (points: number, knowledge: number) =>
    pages.openOverlay<void>(
      <RewardDialog
        title="兑换成功"
        picture={pointsCoin}
        isFestive
        withoutClose
        buttonLabel="我知道了"
      >
        <div className={styles.exchange}>
          <p>
            <img src={coin} alt="" width={32} height={32} />
            <strong>{knowledge}</strong>
            学识值
          </p>
          <i aria-label="换得" role="img" />
          <p>
            <img src={pointsCoin} alt="" width={32} height={32} />
            <strong>
              <CountingFigure value={points} from={0} />
            </strong>
            澜朵积分
          </p>
        </div>
      </RewardDialog>,
    ),
};
