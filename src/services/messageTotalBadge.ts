import { makeAutoObservable } from "mobx";
import { getMessageHome } from "../api/messages";
import { session } from "../api/Session";

/** How many notices the signed-in person hasn't read yet, as the tab bar shows it. */
class MessageTotalBadge {
  private count = 0;
  private ownerId: string | undefined = undefined;
  private refreshingFor: string | undefined = undefined;

  constructor() {
    makeAutoObservable(this);
  }

  get total(): number {
    return this.ownerId === session.currentUser?.id ? this.count : 0;
  }

  setTotal(total: number, ownerId = session.currentUser?.id): void {
    this.count = Math.max(total, 0);
    this.ownerId = ownerId;
  }

  /** Asks the server. Without an answer the number stays as it was. */
  async refresh(): Promise<void> {
    const userId = session.currentUser?.id;
    if (!userId || this.refreshingFor === userId) return;
    this.refreshingFor = userId;
    try {
      this.setTotal((await getMessageHome()).visibleTotalCount, userId);
    } catch {
      // The old number is better than none.
    } finally {
      this.endRefresh();
    }
  }

  private endRefresh(): void {
    this.refreshingFor = undefined;
  }
}

export const messageTotalBadge = new MessageTotalBadge();
