/*
 * Decides which campaign card the discover feed shows and when. An answer from the server goes
 * into `#newest` first and moves to `entry`, the one on display, when no card is visible or at the
 * next refresh. Closing hides the card until enough refreshes, another campaign or a change of
 * person brings it back.
 */
import { makeAutoObservable, observableRef } from "mobx";
import { getActivityList, type MessageActivityEntry } from "../../api/messages";
import { session } from "../../api/Session";
import { GStorage } from "../../storage/GStorage";
import { readSetting } from "../../storage/settings";
import { keptActivity } from "./discover/keptActivity";

/** A closed card shows again after this many refreshes at the latest. */
const BACK_AFTER = 2;
/**
 * After the sixth failure in a row the list is used up and no timer starts. Later calls to `fetch`
 * still try, and a success starts the list over.
 */
const RETRY_SECONDS = [1, 2, 4, 8, 15, 30];

export class ActivityOffer {
  /** Begins with the campaign from the last visit, so that its card is there from the start. */
  private entry = keptActivity.read();
  #newest = this.entry;
  private isHidden = false;
  #refreshesSince = 0;
  #isFetching = false;
  #attempts = 0;
  #retryTimer: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    makeAutoObservable<this, "entry">(this, { entry: observableRef });
    // Accepting the terms triggers the fetch that was refused before.
    GStorage.setting.watch("privacyAccepted", () => void this.fetch());
    session.onPersonChange(() => this.comeBack());
  }

  get shown(): MessageActivityEntry | undefined {
    return this.isHidden ? undefined : this.entry;
  }

  async fetch(): Promise<void> {
    // A call during a running request is dropped, not queued.
    if (this.#isFetching || !readSetting("privacyAccepted")) return;
    clearTimeout(this.#retryTimer);
    this.#isFetching = true;
    try {
      const [entry] = await getActivityList();
      this.take(entry);
      this.#attempts = 0;
    } catch {
      this.retryLater();
    } finally {
      this.#isFetching = false;
    }
  }

  hide(): void {
    this.isHidden = true;
    this.#refreshesSince = 0;
  }

  countRefresh(): void {
    // Runs before counting, so that a card that returns now already has the newest campaign.
    this.showNewest();
    if (++this.#refreshesSince >= BACK_AFTER) this.comeBack();
  }

  private comeBack(): void {
    this.isHidden = false;
  }

  /** A card on the screen changes only with the next refresh. */
  private take(newest: MessageActivityEntry | undefined): void {
    this.#newest = newest?.url ? newest : undefined;
    keptActivity.write(this.#newest);
    if (!this.shown) this.showNewest();
  }

  private showNewest(): void {
    // Compares ids, so a fresh copy of the same campaign doesn't reopen a closed card.
    if (this.#newest?.id !== this.entry?.id) this.comeBack();
    this.entry = this.#newest;
  }

  private retryLater(): void {
    const seconds = RETRY_SECONDS[this.#attempts++];
    if (seconds) this.#retryTimer = setTimeout(() => void this.fetch(), seconds * 1000);
  }
}
