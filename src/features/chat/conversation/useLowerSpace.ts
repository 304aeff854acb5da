import { useEffect, useEffectEvent, useState } from "react";
import { useKeyboardHeight } from "../../../platform/useKeyboardHeight";

export type Panel = "emoji" | "more";

const USUAL_KEYBOARD_PIXELS = 300;
/** The longest a keyboard takes to come or go. */
const KEYBOARD_MOVES_MS = 500;

/** Panels are as high as the keyboard was last, also in the next chat. */
let lastKeyboardHeight = USUAL_KEYBOARD_PIXELS;
/** A phone has one on its screen, unless another is attached to it. */
let hasKeyboard = matchMedia("(pointer: coarse)").matches;

/**
 * What lies below the field: the keyboard or a panel. Either takes the other's place at the same height,
 * so that nothing above them moves.
 */
export function useLowerSpace() {
  const [panel, setPanel] = useState<Panel>();
  /** The browser tells of the keyboard only once it is there. */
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
    /** The field has the focus: room is made, or held, until the keyboard fills it. */
    awaitKeyboard: () => setKeyboardComing(hasKeyboard || panel !== undefined),
    height: Math.max(keyboardHeight, isHeld ? lastKeyboardHeight : 0),
  };
}
