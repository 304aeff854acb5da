import { session } from "../api/Session";
import type { Scope } from "../kernel/Scope";
import { appLifecycle } from "../platform/appLifecycle";

interface Events {
  /** Called when the signed-in person changes. `followPerson` also calls it at the start. */
  changed: () => void;
  /** Called when the app comes back to the foreground. */
  returned: () => void;
}

export function followPerson(scope: Scope, events: Events): void {
  events.changed();
  keepFollowing(scope, events);
}

export function keepFollowing(scope: Scope, { changed, returned }: Events): void {
  scope.add(session.onPersonChange(changed));
  scope.add(appLifecycle.observe((state) => state === "resumed" && returned()));
}
