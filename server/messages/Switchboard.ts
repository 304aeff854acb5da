/*
 * Keeps the open sockets of each signed-in person and hands frames to them. A person's entry goes
 * with their last socket, so `present` names just those with a line.
 */
import type { Store } from "../store";

type Frame = Readonly<Record<string, unknown>>;

/** Somebody's socket. */
export interface Line {
  send(frame: object): void;
}

export class Switchboard {
  /** `hideOwnCalls` replaces this function, to imitate another server. */
  phrase = (frame: Frame): Frame => frame;
  private readonly lines = new Map<string, Set<Line>>();

  constructor(private readonly store: Store) {}

  connect(accountId: string, line: Line): void {
    const lines = this.lines.get(accountId) ?? new Set();
    this.lines.set(accountId, lines.add(line));
  }

  disconnect(accountId: string, line: Line): void {
    const lines = this.lines.get(accountId);
    lines?.delete(line);
    if (lines?.size === 0) this.lines.delete(accountId);
  }

  tell(accountId: string, frame: object, except?: Line): void {
    // The lines are looked up when the callback runs, so a socket that has left by then is passed
    // over.
    this.store.afterwards(() => {
      for (const line of this.lines.get(accountId) ?? []) if (line !== except) line.send(frame);
    });
  }

  present(): string[] {
    // A copy, so that lines may leave during a loop over it.
    return [...this.lines.keys()];
  }

  tellEveryone(frame: object): void {
    for (const accountId of this.present()) this.tell(accountId, frame);
  }
}
