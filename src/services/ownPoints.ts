import { makeAutoObservable } from "mobx";
import { session } from "../api/Session";
import { getAvailableQuotaPoints } from "../api/users";

/** How many points the signed-in person has, the same on every page that shows it. */
class OwnPoints {
  private ownerId: string | undefined = undefined;
  private balance = 0;

  constructor() {
    makeAutoObservable(this);
  }

  /** None until the server has told. */
  get current(): number | undefined {
    const isOwn = this.ownerId !== undefined && this.ownerId === session.currentUser?.id;
    return isOwn ? this.balance : undefined;
  }

  /** A failure leaves what is shown. */
  async refresh(): Promise<void> {
    const ownerId = session.currentUser?.id;
    if (ownerId === undefined) return;
    const balance = await getAvailableQuotaPoints().catch(() => undefined);
    if (balance !== undefined) this.take(ownerId, balance);
  }

  private take(ownerId: string, balance: number): void {
    this.ownerId = ownerId;
    this.balance = balance;
  }
}

export const ownPoints = new OwnPoints();
