import { useEffect, useEffectEvent } from "react";
import { usePage } from "../kernel/PageContext";
import { pages } from "../kernel/PageStack";

export function useEscape(close: () => void): void {
  const page = usePage();
  const onKeyDown = useEffectEvent(({ key }: KeyboardEvent) => {
    if (key === "Escape" && page === pages.top) close();
  });
  // On the window, since the focus may be outside the page's own element.
  useEffect(() => {
    const listen = (event: KeyboardEvent) => onKeyDown(event);
    window.addEventListener("keydown", listen);
    return () => window.removeEventListener("keydown", listen);
  }, []);
}
