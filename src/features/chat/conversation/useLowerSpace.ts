import { useEffect, useState } from "react";
import { useKeyboardHeight } from "../../../platform/useKeyboardHeight";

export type Panel = "emoji" | "more";

const USUAL_KEYBOARD_PIXELS = 300;
/** The longest a keyboard takes to come or go. */
const KEYBOARD_MOVES_MS = 500;

/** Panels are as high as the keyboard was last, also in the next chat. */
let lastKeyboardHeight = USUAL_KEYBOARD_PIXELS;

/**
 * What lies below the field: the keyboard or a panel. Either takes the other's place at the same height,
 * so that nothing above them moves.
 */
export function useLowerSpace() {
  const [panel, setPanel] = useState<Panel>();
  const [isGivingWay, setGivingWay] = useState(false);
  const keyboardHeight = useKeyboardHeight();

  useEffect(() => {
    if (keyboardHeight === 0) return;
    const timer = setTimeout(() => (lastKeyboardHeight = keyboardHeight), KEYBOARD_MOVES_MS);
    return () => clearTimeout(timer);
  }, [keyboardHeight]);

  useEffect(() => {
    if (!isGivingWay) return;
    const timer = setTimeout(() => {
      setPanel(undefined);
      setGivingWay(false);
    }, KEYBOARD_MOVES_MS);
    return () => clearTimeout(timer);
  }, [isGivingWay]);

  function show(next: Panel | undefined) {
    setPanel(next);
    setGivingWay(false);
  }

  return {
    panel,
    show,
    /** The keyboard is coming: the panel holds its place until then. */
    giveWay: () => setGivingWay(panel !== undefined),
    height: Math.max(keyboardHeight, panel ? lastKeyboardHeight : 0),
  };
}
