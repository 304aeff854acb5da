/*
 * Shows one won prize as a list item with its picture, title and time, both in the latest records
 * and in the full list. Only a physical prize has the button for the support chat.
 */
import type { LotteryRecord } from "../../../api/lottery";
import { recordTitle, timeText } from "../lotteryTexts";
import { openSupportChat } from "../../../services/openSupportChat";
import { PrizePicture } from "./PrizePicture";
import styles from "./PrizeRecord.module.css";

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
