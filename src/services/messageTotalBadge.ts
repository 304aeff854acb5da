import { makeAutoObservable } from "mobx";
import { getMessageHome } from "../api/messages";
import { session } from "../api/Session";

/** How many notices the signed-in person hasn't read yet, as the tab bar shows it. */
class MessageTotalBadge {
  private count = 0;
  private ownerId: string | undefined = undefined;
  private refreshingFor: string | undefined = undefined;
  /** Asked for while a request was under way, whose answer may be older. */
  private isWantedAgain = false;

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
    if (!userId) return;
    if (this.refreshingFor === userId) return this.wantAgain();
    this.refreshingFor = userId;
    try {
      this.setTotal((await getMessageHome()).visibleTotalCount, userId);
    } catch {
      // The old number is better than none.
    } finally {
      this.endRefresh();
    }
  }

  private wantAgain(): void {
    this.isWantedAgain = true;
  }

  private endRefresh(): void {
    this.refreshingFor = undefined;
    if (!this.isWantedAgain) return;
    this.isWantedAgain = false;
    void this.refresh();
  }
}

export const messageTotalBadge = new MessageTotalBadge();
