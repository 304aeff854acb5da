import { makeAutoObservable, observableRef } from "mobx";
import { getActivityList, type MessageActivityEntry } from "../../api/messages";
import { GStorage } from "../../storage/GStorage";
import { readSetting } from "../../storage/settings";

const HIDDEN = "discover_activity_hidden_v2";
const REFRESHES = "discover_activity_hidden_refresh_count_v1";
/** A card that was closed comes back with this refresh. */
const BACK_AFTER = 2;
const RETRY_SECONDS = [1, 2, 4, 8, 15, 30];

/** The newest campaign, as a card among the posts until the person closes it. */
export class ActivityOffer {
  private entry: MessageActivityEntry | undefined = undefined;
  private isHidden = GStorage.localCache.get(HIDDEN) === true;
  private lastId = "";
  private isFetching = false;
  private attempts = 0;
  private retryTimer: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    makeAutoObservable<this, "entry" | "lastId" | "isFetching" | "attempts" | "retryTimer">(this, {
      entry: observableRef,
      lastId: false,
      isFetching: false,
      attempts: false,
      retryTimer: false,
    });
    GStorage.setting.watch("privacyAccepted", () => void this.fetch());
  }

  /** None without a page to open. */
  get shown(): MessageActivityEntry | undefined {
    return this.isHidden || !this.entry?.url ? undefined : this.entry;
  }

  /** Nothing is asked before the person has agreed to the terms. */
  async fetch(): Promise<void> {
    if (this.isFetching || !readSetting("privacyAccepted")) return;
    clearTimeout(this.retryTimer);
    this.isFetching = true;
    try {
      const [entry] = await getActivityList();
      this.take(entry);
      this.attempts = 0;
    } catch {
      this.take(undefined);
      this.retryLater();
    } finally {
      this.isFetching = false;
    }
  }

  hide(): void {
    this.setHidden(true);
  }

  /** For another person in front of the phone. */
  reset(): void {
    this.setHidden(false);
  }

  countRefresh(): void {
    if (!this.isHidden) return;
    const refreshes = GStorage.localCache.get(REFRESHES, 0) + 1;
    if (refreshes >= BACK_AFTER) this.setHidden(false);
    else void GStorage.localCache.put(REFRESHES, refreshes).catch(() => {});
  }

  private take(entry: MessageActivityEntry | undefined): void {
    this.entry = entry;
    if (!entry?.id || entry.id === this.lastId) return;
    this.lastId = entry.id;
    this.setHidden(false);
  }

  private setHidden(isHidden: boolean): void {
    this.isHidden = isHidden;
    const { localCache } = GStorage;
    localCache.put(HIDDEN, isHidden).catch(() => {});
    localCache.put(REFRESHES, 0).catch(() => {});
  }

  private retryLater(): void {
    const seconds = RETRY_SECONDS[this.attempts++];
    if (seconds) this.retryTimer = setTimeout(() => void this.fetch(), seconds * 1000);
  }
}
