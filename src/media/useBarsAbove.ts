import { reaction } from "mobx";
import { useEffect } from "react";
import { usePage } from "../kernel/PageContext";
import { pages } from "../kernel/PageStack";
import { barColours, colourBrowserBars } from "../ui/colourBrowserBars";
import { isBright } from "./ImageBrightnessAnalyzer";

/** The phone draws dark signs on a light bar, and light ones on a dark bar. */
const LIGHT = "#ffffff";
const DARK = "#181117";

/** Fits the bar above the page to the picture at its top, while the page is on show. */
export function useBarsAbove(brightness: number, isActive = true): void {
  const page = usePage();
  const colour = isBright(brightness) ? LIGHT : DARK;
  useEffect(() => {
    function follow(isOnShow: boolean) {
      if (isOnShow) barColours.set(page, colour);
      else barColours.delete(page);
      colourBrowserBars();
    }
    const end = reaction(() => isActive && pages.topPage === page, follow, {
      fireImmediately: true,
    });
    return () => {
      end();
      follow(false);
    };
  }, [page, colour, isActive]);
}
