/*
 * Gives components the window's inner size and renders them again when it changes.
 */
import { useSyncExternalStore } from "react";

interface Size {
  readonly width: number;
  readonly height: number;
}

let size: Size = { width: innerWidth, height: innerHeight };

function subscribe(onChange: () => void): () => void {
  const measure = () => {
    size = { width: innerWidth, height: innerHeight };
    onChange();
  };
  addEventListener("resize", measure);
  return () => removeEventListener("resize", measure);
}

/**
 * React compares snapshots by identity, so this must return the stored object, not a new one per
 * call.
 */
export const useScreenSize = (): Size => useSyncExternalStore(subscribe, () => size);
