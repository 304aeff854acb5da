/*
 * Shows the details of a WeChat payment and asks whether the person wants to go on to pay.
 */
import type { WeChatPayParameters } from "../../api/orders";
import { formatDateTime } from "../../ui/format/formatDateTime";
import { QuestionDialog } from "../../ui/QuestionDialog";
import styles from "./WeChatDialogs.module.css";

export function WeChatPayDialog({ parameters }: { parameters: WeChatPayParameters }) {
  const { partnerId, prepayId, timestamp, sign } = parameters;
  // The keys are the visible labels, in the order of the rows. The timestamp is in seconds and is
  // multiplied for the formatter; of the signature only the last four characters appear, so
  // "abcd1234" becomes "••••1234".
  const fields = {
    商户号: partnerId,
    预支付单: prepayId,
    下单时间: formatDateTime(timestamp * 1000),
    签名: `••••${sign.slice(-4)}`,
  };
  return (
    <QuestionDialog title="微信支付" confirmLabel="去支付" answer>
      <dl className={styles.fields}>
        {Object.entries(fields).map(([name, value]) => (
          <div key={name}>
            <dt>{name}</dt>
            <dd>{value}</dd>
          </div>
        ))}
      </dl>
      <small className={styles.note}>浏览器中为模拟支付，不会扣款</small>
    </QuestionDialog>
  );
}
