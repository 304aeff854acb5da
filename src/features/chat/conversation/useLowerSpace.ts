import { useEffect, useEffectEvent, useState } from "react";
import { useKeyboardHeight } from "../../../platform/useKeyboardHeight";

export type Panel = "emoji" | "more";

const USUAL_KEYBOARD_PIXELS = 300;
/** A keyboard should have opened or closed within this time. */
const KEYBOARD_MOVES_MS = 500;

let lastKeyboardHeight = USUAL_KEYBOARD_PIXELS;
/** Whether to expect a keyboard on the screen. */
let hasKeyboard = matchMedia("(pointer: coarse)").matches;

/** The space below the message field, for the keyboard or a panel. */
export function useLowerSpace() {
  const [panel, setPanel] = useState<Panel>();
  const [isKeyboardComing, setKeyboardComing] = useState(false);
  const keyboardHeight = useKeyboardHeight();

  useEffect(() => {
    if (keyboardHeight === 0) return;
    hasKeyboard = true;
    const timer = setTimeout(() => (lastKeyboardHeight = keyboardHeight), KEYBOARD_MOVES_MS);
    return () => clearTimeout(timer);
  }, [keyboardHeight]);

  const settle = useEffectEvent(() => {
    hasKeyboard = keyboardHeight > 0;
    show(undefined);
  });
  useEffect(() => {
    if (!isKeyboardComing) return;
    const timer = setTimeout(() => settle(), KEYBOARD_MOVES_MS);
    return () => clearTimeout(timer);
  }, [isKeyboardComing]);

  function show(next: Panel | undefined) {
    setPanel(next);
    setKeyboardComing(false);
  }

  const isHeld = panel !== undefined || isKeyboardComing;
  return {
    panel,
    show,
    /** Call this when the field gets the focus. */
    awaitKeyboard: () => setKeyboardComing(hasKeyboard || panel !== undefined),
    height: Math.max(keyboardHeight, isHeld ? lastKeyboardHeight : 0),
  };
}
