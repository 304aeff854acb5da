import { useSyncExternalStore } from "react";

/** Room for the chat and the script side by side. */
const wide = window.matchMedia("(width > 800px)");

export function useIsWide(): boolean {
  return useSyncExternalStore(subscribe, () => wide.matches);
}

function subscribe(onChange: () => void): () => void {
  wide.addEventListener("change", onChange);
  return () => wide.removeEventListener("change", onChange);
}
