import { type RefObject, useEffect, useEffectEvent, useRef } from "react";
import { trackFingers } from "./trackFingers";

/**
 * Runs `act` for a finger that rests on the element which gets the ref, and for a right click. The element
 * composes `pressable`, so that the browser leaves the finger to us.
 */
export function useLongPress<Pressed extends HTMLElement>(
  act: () => void,
): RefObject<Pressed | null> {
  const ref = useRef<Pressed>(null);
  const hold = useEffectEvent(act);
  useEffect(() => trackFingers(ref.current!, { hold: () => hold() }), []);
  return ref;
}
