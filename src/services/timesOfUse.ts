/*
 * Reports when a signed-in person starts and stops using the app. A period opens once the app is
 * resumed with somebody signed in, and its random id is kept so that the closing report names the
 * same period.
 */
import { endUserActivity, startUserActivity } from "../api/analytics";
import { session } from "../api/Session";
import { bestEffort } from "../kernel/bestEffort";
import { now } from "../kernel/clock";
import type { Scope } from "../kernel/Scope";
import { appLifecycle } from "../platform/appLifecycle";
import { formatDateTime } from "../ui/format/formatDateTime";
import { followPerson } from "./followPerson";

class TimesOfUse {
  private period: string | undefined;

  start(scope: Scope): void {
    followPerson(scope, {
      changed: () => {
        // The end of the former person's period can't be reported any more, since their login is gone.
        this.period = undefined;
        this.onAppResumed();
      },
      returned: () => this.onAppResumed(),
    });
    // Any state but "resumed" ends the period. A further one finds no period and reports nothing.
    scope.add(appLifecycle.observe((state) => state !== "resumed" && this.onAppPaused()));
    scope.add(() => (this.period = undefined));
  }

  private onAppResumed(): void {
    // Both a change of person and a return lead here, so a running period must not be opened
    // twice.
    if (this.period || !session.isAuthenticated || appLifecycle.state !== "resumed") return;
    this.period = crypto.randomUUID();
    bestEffort(startUserActivity(this.period, formatDateTime(new Date(now()))));
  }

  private onAppPaused(): void {
    if (!this.period) return;
    bestEffort(endUserActivity(this.period, formatDateTime(new Date(now()))));
    this.period = undefined;
  }
}

export const timesOfUse = new TimesOfUse();
