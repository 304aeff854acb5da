import { useSyncExternalStore } from "react";

/** How much of the page the on-screen keyboard covers, in CSS pixels. The page itself keeps its size. */
export function useKeyboardHeight(): number {
  return useSyncExternalStore(subscribe, keyboardHeight);
}

function subscribe(onChange: () => void): () => void {
  window.visualViewport?.addEventListener("resize", onChange);
  return () => window.visualViewport?.removeEventListener("resize", onChange);
}

function keyboardHeight(): number {
  const viewport = window.visualViewport;
  if (!viewport) return 0;
  // Zooming in shrinks the viewport too, without covering anything.
  const visible = viewport.height * viewport.scale;
  return Math.max(0, Math.round(document.documentElement.clientHeight - visible));
}
