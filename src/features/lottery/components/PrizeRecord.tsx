import type { LotteryRecord } from "../../../api/lottery";
import { recordTitle, timeText } from "../lotteryTexts";
import { openSupportChat } from "../../../services/openSupportChat";
import { PrizePicture } from "./PrizePicture";
import styles from "./PrizeRecord.module.css";

/**
 * A prize that the person has won. If it has to be sent by mail, a button opens the chat with the support.
 */
export const PrizeRecord = ({ record }: { record: LotteryRecord }) => (
  <li className={styles.record}>
    <PrizePicture className={styles.picture} name={record.prizeName} icon={record.prizeIcon} />
    <span>
      <strong>{recordTitle(record)}</strong>
      <time>{timeText(record)}</time>
    </span>
    {record.prizeType === "physical" && (
      <button type="button" onClick={() => void openSupportChat()}>
        联系客服
      </button>
    )}
  </li>
);
