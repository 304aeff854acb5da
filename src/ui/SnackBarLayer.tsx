import { observer } from "mobx-react-lite";
import { type PointerEvent, useState } from "react";
import { type ActionBar, CustomSnackBar } from "./CustomSnackBar";
import { Icon } from "./Icon";
import styles from "./SnackBarLayer.module.css";

export const SnackBarLayer = observer(() => (
  <div className={styles.layer} role="status">
    {CustomSnackBar.toasts.map(({ id, text, icon, verticalFactor }) => (
      <div
        key={id}
        className={styles.toast}
        style={{ top: `${verticalFactor * 100}%`, translate: `-50% ${verticalFactor * -100}%` }}
      >
        {icon && <Icon name={icon} size={20} />}
        {text}
      </div>
    ))}
    {CustomSnackBar.notice && (
      <div className={styles.notice}>
        <strong>{CustomSnackBar.notice.title}</strong>
        {CustomSnackBar.notice.text}
      </div>
    )}
    {CustomSnackBar.actionBar && <ActionBarView bar={CustomSnackBar.actionBar} />}
  </div>
));

/** A swipe this far sideways sends the bar away. */
const DISMISS_DISTANCE = 80;

function ActionBarView({ bar }: { bar: ActionBar }) {
  const [start, setStart] = useState<number>();
  const [offset, setOffset] = useState(0);

  function begin(event: PointerEvent) {
    setStart(event.clientX);
  }

  function end() {
    if (Math.abs(offset) > DISMISS_DISTANCE) CustomSnackBar.dismissActionBar();
    setStart(undefined);
    setOffset(0);
  }

  return (
    <div
      className={styles.actionBar}
      style={{ translate: `${offset}px` }}
      onPointerDown={begin}
      onPointerMove={(event) => start !== undefined && setOffset(event.clientX - start)}
      onPointerUp={end}
      onPointerCancel={end}
      onPointerLeave={end}
    >
      <span>{bar.text}</span>
      <button
        type="button"
        onClick={() => {
          CustomSnackBar.dismissActionBar();
          bar.action();
        }}
      >
        {bar.label}
      </button>
    </div>
  );
}
