import { statfsSync } from "node:fs";
import { noRoom } from "../Refusal";

/** Files leave this much of the disk to texts and payments, or a tenth of a small disk. */
const RESERVE_BYTES = 512 * 1024 ** 2;
const MOST_RESERVED = 1 / 10;
/** How much of the disk the files of one person may take. */
const MOST_OF_ONE = 1 / 4;

/** `share` is the part of the reserve that must be left. */
export function refuseLastRoom(folder: string, share = 1): void {
  const { bsize, blocks, bavail } = statfsSync(folder);
  const reserve = Math.min(RESERVE_BYTES, blocks * bsize * MOST_RESERVED);
  if (bavail * bsize < reserve * share) throw noRoom();
}

/** Keeps the files of one person from taking the room of all others. */
export class Room {
  /** How many bytes each person is sending. */
  private readonly arriving = new Map<string, number>();

  constructor(
    private readonly folder: string,
    private readonly usedBy: (ownerId: string) => number,
  ) {}

  /** Refuses `size` more bytes of this person if there is no room for them. */
  check(ownerId: string, size = 0): void {
    refuseLastRoom(this.folder);
    const { bsize, blocks } = statfsSync(this.folder);
    const taken = this.usedBy(ownerId) + this.arrivingOf(ownerId) + size;
    if (taken > blocks * bsize * MOST_OF_ONE) throw noRoom();
  }

  /** Refuses long texts early enough that payments, logins, deletions and a few words still find room. */
  checkForText(): void {
    refuseLastRoom(this.folder, 1 / 2);
  }

  /** Carries out `work`, which stores up to `size` bytes. */
  async take<T>(ownerId: string, size: number, work: () => Promise<T>): Promise<T> {
    this.check(ownerId, size);
    this.arriving.set(ownerId, this.arrivingOf(ownerId) + size);
    try {
      return await work();
    } finally {
      this.arriving.set(ownerId, this.arrivingOf(ownerId) - size);
    }
  }

  private arrivingOf(ownerId: string): number {
    return this.arriving.get(ownerId) ?? 0;
  }
}
