import type { Ground } from "../../ui/LoadingPage";

const TINTED = /^\/(feedback|register|member|director\/[sv]|setting\/permission|about\/[apv])/;
const GREY =
  /^\/(about|account|check-in|create|director|help|post_|privacy_|profile|script\/l|setting|template)/;
const RED = /^\/(check-in|lottery|my\/points)$/;
/** These pages have no back button. */
const BARE = /^\/(welcome|download)/;

/** What a page stands on, which shows before the page's code is there. */
export function groundOf(route: string): Ground | undefined {
  if (BARE.test(route)) return undefined;
  if (RED.test(route)) return "red";
  if (TINTED.test(route)) return "tinted";
  return GREY.test(route) ? "grey" : "white";
}
