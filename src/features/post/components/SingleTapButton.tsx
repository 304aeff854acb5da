/*
 * Delays a button's action until no second tap can follow, so that a double tap is left to the
 * surrounding content.
 */
import {
  type ButtonHTMLAttributes,
  type MouseEvent,
  useEffect,
  useEffectEvent,
  useRef,
} from "react";
import { DOUBLE_TAP_MS } from "../../../posts/marks/useDoubleTapLike";

interface Props extends ButtonHTMLAttributes<HTMLButtonElement> {
  onTap: () => void;
}

/** For content that can be liked with a double tap. A single tap acts with a delay. */
export function SingleTapButton({ onTap, ...rest }: Props) {
  const lastTap = useRef(-Infinity);
  const waiting = useRef<ReturnType<typeof setTimeout>>(undefined);
  // The timer calls the `onTap` of the latest render, not the one from the tap.
  const act = useEffectEvent(onTap);
  useEffect(() => () => clearTimeout(waiting.current), []);

  function tap({ timeStamp, detail }: MouseEvent) {
    const isByKeyboard = detail === 0;
    // Keyboard clicks have a `detail` of 0 and act at once.
    if (isByKeyboard) return onTap();
    // A second tap cancels the first one's timer and, not being alone, starts none.
    clearTimeout(waiting.current);
    const isAlone = timeStamp - lastTap.current > DOUBLE_TAP_MS;
    lastTap.current = timeStamp;
    if (isAlone) waiting.current = setTimeout(() => act(), DOUBLE_TAP_MS);
  }

  return <button type="button" {...rest} onClick={tap} />;
}
