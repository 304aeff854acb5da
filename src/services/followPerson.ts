import { session } from "../api/Session";
import type { Scope } from "../kernel/Scope";
import { appLifecycle } from "../platform/appLifecycle";

interface Events {
  /** Somebody signed in or out. Called at once for whoever is there already, a guest included. */
  changed: () => void;
  /** The app is in front again. */
  returned: () => void;
}

export function followPerson(scope: Scope, events: Events): void {
  events.changed();
  keepFollowing(scope, events);
}

/** The same for whoever has just asked about the person who is there. */
export function keepFollowing(scope: Scope, { changed, returned }: Events): void {
  scope.add(session.onPersonChange(changed));
  scope.add(appLifecycle.observe((state) => state === "resumed" && returned()));
}
