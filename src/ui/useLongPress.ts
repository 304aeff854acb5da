import { type RefObject, useEffect, useEffectEvent, useRef } from "react";
import { trackFingers } from "./trackFingers";

/**
 * Calls `act` on a long press and on a right click. The element gets the returned ref, and must compose the
 * class `pressable`, which keeps the browser from handling the long press itself.
 */
export function useLongPress<Pressed extends HTMLElement>(
  act: () => void,
): RefObject<Pressed | null> {
  const ref = useRef<Pressed>(null);
  const hold = useEffectEvent(act);
  useEffect(() => trackFingers(ref.current!, { hold: () => hold() }), []);
  return ref;
}
