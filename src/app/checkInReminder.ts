/*
 * Shows the check-in popup once the home feed has come to rest. A change of person or a return
 * makes the reminder due, and each touch, scroll or load after that restarts a wait of 800 ms.
 * When the wait ends, #maybeShow looks whether the home page is at rest, asks for the check-in
 * state and shows the popup. If the moment is wrong, the reminder stays due and the next event
 * tries again.
 */
import { getCheckInInfo } from "../api/checkIn";
import { HOME_TAB } from "../services/homePage";
import { session } from "../api/Session";
import { WaterfallController } from "../features/feed/WaterfallController";
import { isHome } from "../kernel/isHome";
import { pages } from "../kernel/PageStack";
import type { Scope } from "../kernel/Scope";
import { services } from "../kernel/ServiceLocator";
import { isPublishing } from "../posts/publish/PublishTask";
import { GUEST_CHECK_IN } from "../services/checkIn/CheckInController";
import { CheckInPopupDialog } from "../services/checkIn/CheckInPopupDialog";
import { followPerson } from "../services/followPerson";
import { TabShellController } from "./shell/TabShellController";

const REST_MS = 800;
const EVENTS = ["pointerdown", "pointerup", "scroll", "load", "error"];

class CheckInReminder {
  #isDue = false;

  start(scope: Scope): void {
    let cancel: (() => void) | undefined;
    const showAtRest = () => {
      // Cancels the former wait, so that only the last of a run of events leads to a check.
      cancel?.();
      if (this.#isDue) cancel = scope.after(REST_MS, () => void this.#maybeShow());
    };
    const arrive = () => {
      this.#isDue = true;
      showAtRest();
    };
    const options = { capture: true, passive: true, signal: scope.signal };
    // On the document, since the "load" event of a picture doesn't reach the window.
    for (const event of EVENTS) document.addEventListener(event, showAtRest, options);
    followPerson(scope, { changed: arrive, returned: arrive });
  }

  async #maybeShow(): Promise<void> {
    if (CheckInPopupDialog.wasDismissedToday || !isHomeAtRest()) return;

    // Cleared before the request, so that events during it don't start a second one.
    this.#isDue = false;
    const ownerId = session.currentUser?.id;
    const info = ownerId ? await getCheckInInfo().catch(() => undefined) : GUEST_CHECK_IN;
    // The answer belongs to whoever was there when it was asked for, so it is dropped if the
    // person has changed.
    if (!info || info.isCheckedIn || session.currentUser?.id !== ownerId) return;
    // The user may have scrolled or left meanwhile; the reminder is then due again.
    this.#isDue = !isHomeAtRest();
    if (!this.#isDue) await CheckInPopupDialog.show(info);
  }
}

function isHomeAtRest(): boolean {
  const tab = services.maybe(TabShellController)?.selectedIndex;
  const isOnShow = isHome(pages.top?.content.route) && tab === HOME_TAB;
  if (!isOnShow || isPublishing() || !isFeedThere()) return false;

  let element = document.elementFromPoint(innerWidth / 2, innerHeight / 2);
  // Climbs from the middle of the screen to the root. An ancestor that is scrolled down stops the
  // climb, so a null at the end means that everything is at its top.
  while (element && element.scrollTop <= 0) element = element.parentElement;
  return !element;
}

function isFeedThere(): boolean {
  const posts = services.maybe(WaterfallController)?.list.posts.items ?? [];
  const pictures = document.querySelectorAll<HTMLImageElement>("img:not([loading=lazy])");
  return posts.length > 0 && Array.from(pictures).every(({ complete }) => complete);
}

export const checkInReminder = new CheckInReminder();
