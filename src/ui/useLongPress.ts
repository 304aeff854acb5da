import { type RefObject, useEffect, useEffectEvent, useRef } from "react";
import { trackFingers } from "./trackFingers";

/**
 * Calls `act` on a long press or a right click. Give the element the returned ref and the class `pressable`.
 */
export function useLongPress<Pressed extends HTMLElement>(
  act: () => void,
): RefObject<Pressed | null> {
  const ref = useRef<Pressed>(null);
  const hold = useEffectEvent(act);
  useEffect(() => trackFingers(ref.current!, { hold: () => hold() }), []);
  return ref;
}
