import { getCheckInInfo } from "../../api/checkIn";
import { session } from "../../api/Session";
import { pages } from "../../kernel/PageStack";
import type { Scope } from "../../kernel/Scope";
import { GStorage } from "../../storage/GStorage";
import { ownedKey } from "../../storage/owned";
import { formatDateTime } from "../../ui/format/formatDateTime";
import { followPerson } from "../followPerson";
import { CheckInPopupDialog } from "./CheckInPopupDialog";
import { GUEST_CHECK_IN } from "./CheckInPopupController";

/** Lets the page settle before something lies over it. */
const SHOW_AFTER_MS = 800;
const SHELL_ROUTES = ["/", "/home"];

/** Reminds people who come to the tabs of the day's check-in, until it is done or they wave it off. */
class CheckInAutoPopupService {
  start(scope: Scope): void {
    let cancel: (() => void) | undefined;
    const showSoon = () => {
      cancel?.();
      cancel = scope.after(SHOW_AFTER_MS, () => void this.maybeShow());
    };
    followPerson(scope, { changed: showSoon, returned: showSoon });
  }

  private async maybeShow(): Promise<void> {
    const ownerId = session.currentUser?.id;
    const key = ownedKey("checkInAutoPopupDate", ownerId);
    if (!isShellOnTop() || GStorage.localCache.get(key) === today()) return;
    const info = ownerId ? await getCheckInInfo().catch(() => undefined) : GUEST_CHECK_IN;

    // The person may have gone on meanwhile.
    if (!info || info.isCheckedIn || !isShellOnTop() || session.currentUser?.id !== ownerId) return;
    if (await CheckInPopupDialog.show(info)) await GStorage.localCache.put(key, today());
  }
}

/** A page or dialog over the tabs has the person's attention. */
function isShellOnTop(): boolean {
  return SHELL_ROUTES.includes(pages.top?.content.route ?? "");
}

const today = () => formatDateTime(new Date()).slice(0, "yyyy-MM-dd".length);

export const checkInAutoPopupService = new CheckInAutoPopupService();
