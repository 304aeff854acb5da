/*
 * Tracks one message from writing to the server's answer. Events move it through a table of
 * states, and `message` combines the draft with the status that belongs to the state. A failure or
 * a retry changes the draft only if the table allows the event.
 */
import { makeAutoObservable, observableRef } from "mobx";
import { now } from "../kernel/clock";
import type { DmMessage, DmMessageStatus } from "./DmMessage";
import type { DmRepositoryException } from "./DmRepositoryException";
import type { OutgoingPicture } from "./OutgoingPicture";
import { addressWithSize } from "./pictureSize";

type State = "waiting" | "sent" | "acknowledged" | "failed";
type Event = "left" | "acknowledged" | "failed" | "retried";

/**
 * An event that a state doesn't list is ignored. A late acknowledgement still turns a failed
 * message into a sent one, and nothing leaves `acknowledged`.
 */
const TRANSITIONS: Record<State, Partial<Record<Event, State>>> = {
  waiting: { left: "sent", acknowledged: "acknowledged", failed: "failed" },
  sent: { acknowledged: "acknowledged", failed: "failed" },
  failed: { retried: "waiting", acknowledged: "acknowledged" },
  acknowledged: {},
};

const STATUSES: Record<State, DmMessageStatus> = {
  waiting: "sending",
  sent: "sending",
  acknowledged: "sent",
  failed: "failed",
};

let latestTime = 0;

/** Never returns the same time twice, so that messages written at once keep their order. */
export function timeOfWriting(): Date {
  // Two calls at clock time 1000 give 1000 and 1001. A clock that is set back doesn't disturb the
  // order either.
  latestTime = Math.max(now(), latestTime + 1);
  return new Date(latestTime);
}

export class OutgoingMessage {
  state: State;
  afterSeq: number;
  failure: DmRepositoryException | undefined = undefined;
  /** The picture to upload. Undefined once it is uploaded. */
  picture: OutgoingPicture | undefined;
  /**
   * Only the reference is observed, so changes must replace the draft, not write into it.
   */
  private draft: DmMessage;

  constructor(draft: DmMessage, afterSeq: number, picture?: OutgoingPicture) {
    this.state = draft.status === "failed" ? "failed" : "waiting";
    this.draft = draft;
    this.afterSeq = afterSeq;
    this.picture = picture;
    makeAutoObservable<this, "draft">(this, {
      draft: observableRef,
      failure: observableRef,
      picture: observableRef,
    });
  }

  get message(): DmMessage {
    return { ...this.draft, status: STATUSES[this.state] };
  }

  dispatch(event: Event): boolean {
    const next = TRANSITIONS[this.state][event];
    if (next) this.state = next;
    return next !== undefined;
  }

  retry(): boolean {
    if (!this.dispatch("retried")) return false;
    this.draft = { ...this.draft, createdAt: timeOfWriting(), errorMessage: "" };
    return true;
  }

  fail(failure: DmRepositoryException, afterSeq: number): void {
    // A failure that comes after the acknowledgement changes nothing.
    if (!this.dispatch("failed")) return;
    this.failure = failure;
    this.afterSeq = afterSeq;
    this.draft = { ...this.draft, errorMessage: failure.message };
  }

  showAt(address: string): void {
    // Once the picture is uploaded, a late preview must not replace the uploaded address.
    if (this.picture) this.draft = { ...this.draft, content: address };
  }

  moveTo(address: string): void {
    const { content } = this.draft;
    this.picture = undefined;
    this.draft = { ...this.draft, content: addressWithSize(address, content) };
    // Frees the local preview only after the draft has its new address. The part from "#" on
    // doesn't belong to the object URL.
    URL.revokeObjectURL(content.split("#")[0]!);
  }
}
