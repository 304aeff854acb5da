import { reaction } from "mobx";
import { useEffect } from "react";
import { usePage } from "../kernel/PageContext";
import { pages } from "../kernel/PageStack";
import { barColours, colourBrowserBars } from "../ui/colourBrowserBars";
import { isBright } from "./ImageBrightnessAnalyzer";

/** The phone draws dark icons on a light status bar, and light icons on a dark one. */
const LIGHT = "#ffffff";
const DARK = "#181117";

/** Colours the phone's status bar to match the brightness of the picture at the top of the page. */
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
