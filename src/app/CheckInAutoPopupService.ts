import { getCheckInInfo } from "../../api/checkIn";
import { session } from "../../api/Session";
import { bestEffort } from "../../kernel/bestEffort";
import { pages } from "../../kernel/PageStack";
import type { Scope } from "../../kernel/Scope";
import { GStorage } from "../../storage/GStorage";
import { ownedKey } from "../../storage/owned";
import { formatDateTime } from "../../ui/format/formatDateTime";
import { followPerson } from "../followPerson";
import { CheckInPopupDialog } from "./CheckInPopupDialog";
import { GUEST_CHECK_IN } from "./CheckInController";

/** Whoever leaves the screen alone for so long isn't in the middle of something. */
const REST_MS = 800;
const DEEDS = ["pointerdown", "pointerup", "scroll"];
const SHELL_ROUTES = ["/", "/home"];

/** Reminds people who come to the tabs of the day's check-in, until it is done or they wave it off. */
class CheckInAutoPopupService {
  #isDue = false;
  /** Then it doesn't come back after a login. */
  #isWavedOff = false;

  start(scope: Scope): void {
    let cancel: (() => void) | undefined;
    const showAtRest = () => {
      cancel?.();
      if (this.#isDue) cancel = scope.after(REST_MS, () => void this.#maybeShow());
    };
    const arrive = () => {
      this.#isDue = !this.#isWavedOff;
      showAtRest();
    };
    const options = { capture: true, passive: true, signal: scope.signal };
    for (const deed of DEEDS) window.addEventListener(deed, showAtRest, options);
    followPerson(scope, { changed: arrive, returned: arrive });
  }

  async #maybeShow(): Promise<void> {
    const ownerId = session.currentUser?.id;
    const key = ownedKey("checkInAutoPopupDate", ownerId);
    if (!isHomeAtRest() || GStorage.localCache.get(key) === today()) return;

    this.#isDue = false;
    const info = ownerId ? await getCheckInInfo().catch(() => undefined) : GUEST_CHECK_IN;
    if (!info || info.isCheckedIn || session.currentUser?.id !== ownerId) return;
    // The person may have gone on meanwhile: then at the next rest.
    this.#isDue = !isHomeAtRest();
    if (this.#isDue) return;

    this.#isWavedOff = await CheckInPopupDialog.show(info);
    if (this.#isWavedOff) bestEffort(GStorage.localCache.put(key, today()));
  }
}

/** The tabs have no page or dialog over them, and what they show is not scrolled. */
function isHomeAtRest(): boolean {
  if (!SHELL_ROUTES.includes(pages.top?.content.route ?? "")) return false;
  let element = document.elementFromPoint(innerWidth / 2, innerHeight / 2);
  while (element && element.scrollTop <= 0) element = element.parentElement;
  return !element;
}

const today = () => formatDateTime(new Date()).slice(0, "yyyy-MM-dd".length);

export const checkInAutoPopupService = new CheckInAutoPopupService();
