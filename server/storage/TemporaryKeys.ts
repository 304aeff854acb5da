import { randomBytes } from "node:crypto";
import type { Session, Sessions } from "../people/Sessions";

/** A key to one person's folder. It is valid for a while, and no longer than the login lasts. */
export interface TemporaryKey {
  readonly id: string;
  readonly secret: string;
  readonly token: string;
  readonly folder: string;
  readonly session: Session;
  readonly expiresAt: number;
}

const VALID_MS = 60 * 60_000;
/** An expired key is known for a while longer, so that its holder learns why it no longer works. */
const REMEMBERED_MS = 24 * VALID_MS;

/** The keys are in memory only: after a restart of the server, the app asks for new ones. */
export class TemporaryKeys {
  private readonly keys = new Map<string, TemporaryKey>();

  constructor(
    private readonly clock: () => number,
    private readonly sessions: Sessions,
  ) {}

  issue(folder: string, session: Session): TemporaryKey {
    const now = this.clock();
    for (const { id, expiresAt } of this.keys.values())
      if (expiresAt + REMEMBERED_MS < now) this.keys.delete(id);

    const key = {
      id: `STS.${randomBytes(12).toString("hex")}`,
      secret: randomBytes(24).toString("base64url"),
      token: randomBytes(48).toString("base64url"),
      folder,
      session,
      expiresAt: now + VALID_MS,
    };
    this.keys.set(key.id, key);
    return key;
  }

  get(id: string): TemporaryKey | undefined {
    const key = this.keys.get(id);
    return key && this.sessions.isLive(key.session) ? key : undefined;
  }
}
