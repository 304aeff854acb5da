/*
 * Lists the seven days with their rewards, drawn from the shared controller and redrawn when it
 * changes. Each day's state goes into attributes for the stylesheet and picks its picture and
 * label.
 */
import { observer } from "mobx-react-lite";
import type { CSSProperties } from "react";
import { useComeback } from "../../ui/useComeback";
import coin from "./assets/coin.svg";
import done from "./assets/done.svg";
import gift from "./assets/gift.svg";
import styles from "./CheckInDays.module.css";
import { checkIn } from "./CheckInController";

/** `className` sets the number of columns. */
export const CheckInDays = observer(({ className }: { className?: string | undefined }) => {
  const { days, error } = checkIn;
  useComeback(error, () => checkIn.refresh());
  // The picture's key changes with `isDone`, so React puts in a new `img` when a day gets done
  // rather than changing the old one's source.
  return (
    <ol className={`${styles.days} ${className}`}>
      {days.map(({ day, reward, isDone, isCurrent }) => (
        <li
          key={day}
          style={{ "--day": day } as CSSProperties}
          data-done={isDone}
          aria-current={isCurrent ? "date" : undefined}
        >
          <span>
            <img key={String(isDone)} src={pictureOf(isDone, day === days.length)} alt="" />
            <b>+{reward}</b>
          </span>
          {isDone ? "已签到" : `第${day}天`}
        </li>
      ))}
    </ol>
  );
});

function pictureOf(isDone: boolean, isLast: boolean): string {
  // Tested first, so a finished last day shows the done picture and not the gift.
  if (isDone) return done;
  return isLast ? gift : coin;
}
