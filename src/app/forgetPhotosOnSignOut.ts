import { session } from "../api/Session";
import { bestEffort } from "../kernel/bestEffort";
import { ownCopies } from "../upload/ownCopies";

/** Whoever signs out leaves no portraits behind. */
export function forgetPhotosOnSignOut(): void {
  session.signOuts.listen(() => bestEffort(ownCopies.clear()));
}
