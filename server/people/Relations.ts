/*
 * Stores who follows, blocks or has a private name for whom. Each record's id is made from the two
 * account ids in order, so a pair has one record at most in each collection and can be looked up
 * directly. Changes to follows and blocks are announced to the account whose relation changed,
 * while remarks are stored silently.
 */
import type { Switchboard } from "../messages/Switchboard";
import type { Collection, Store } from "../store";

interface Follow {
  readonly id: string;
  readonly followerId: string;
  readonly followedId: string;
  readonly createdAt: number;
}

interface Block {
  readonly id: string;
  readonly blockerId: string;
  readonly blockedId: string;
}

interface Remark {
  readonly id: string;
  readonly name: string;
}

export class Relations {
  private readonly follows: Collection<Follow>;
  private readonly blocks: Collection<Block>;
  private readonly remarks: Collection<Remark>;

  constructor(
    private readonly store: Store,
    private readonly clock: () => number,
    private readonly switchboard: Switchboard,
  ) {
    this.follows = store.collection("follows");
    this.blocks = store.collection("blocks");
    this.remarks = store.collection("remarks");
  }

  isFollowing(followerId: string, followedId: string): boolean {
    return this.follows.get(pair(followerId, followedId)) !== undefined;
  }

  follow(followerId: string, followedId: string): void {
    const id = pair(followerId, followedId);
    // Following again replaces the record, and its new time moves it to the front of the lists.
    this.follows.put({ id, followerId, followedId, createdAt: this.clock() });
    this.tell(followerId, followedId);
  }

  unfollow(followerId: string, followedId: string): void {
    // Without this, `block` would announce changes to people who had followed nobody.
    if (!this.isFollowing(followerId, followedId)) return;
    this.follows.delete(pair(followerId, followedId));
    this.tell(followerId, followedId);
  }

  followedBy(id: string): string[] {
    return newestFirst(this.follows.where("followerId", id)).map(({ followedId }) => followedId);
  }

  fansOf(id: string): string[] {
    return newestFirst(this.follows.where("followedId", id)).map(({ followerId }) => followerId);
  }

  /**
   * People without fans are missing from the map, not counted as 0.
   */
  fanCounts(): Map<string, number> {
    const counts = new Map<string, number>();
    for (const { followedId } of this.follows.all())
      counts.set(followedId, (counts.get(followedId) ?? 0) + 1);
    return counts;
  }

  block(blockerId: string, blockedId: string): void {
    // All three changes are stored or none, so no follow outlives a block between the two.
    this.store.transaction(() => {
      this.blocks.put({ id: pair(blockerId, blockedId), blockerId, blockedId });
      this.unfollow(blockerId, blockedId);
      // The blocked person gets a message only if they were following the blocker.
      this.unfollow(blockedId, blockerId);
    });
    this.tell(blockerId, blockedId);
  }

  unblock(blockerId: string, blockedId: string): void {
    this.blocks.delete(pair(blockerId, blockedId));
    this.tell(blockerId, blockedId);
  }

  hasBlocked(blockerId: string, blockedId: string): boolean {
    return this.blocks.get(pair(blockerId, blockedId)) !== undefined;
  }

  blockedBy(id: string): string[] {
    return this.blocks.where("blockerId", id).map(({ blockedId }) => blockedId);
  }

  /**
   * Works in both directions: if A blocks B, each is hidden from the other. The set holds a person
   * once even if both have blocked.
   */
  hiddenFrom(id: string): Set<string> {
    return new Set([
      ...this.blockedBy(id),
      ...this.blocks.where("blockedId", id).map(({ blockerId }) => blockerId),
    ]);
  }

  remark(ownerId: string, aboutId: string): string | undefined {
    return this.remarks.get(pair(ownerId, aboutId))?.name;
  }

  setRemark(ownerId: string, aboutId: string, name: string): void {
    this.remarks.put({ id: pair(ownerId, aboutId), name });
  }

  /**
   * Tells `accountId` alone. The peer isn't told, and the message merely names them.
   */
  private tell(accountId: string, peerId: string): void {
    this.switchboard.tell(accountId, { type: "relation_changed", data: { user_id: peerId } });
  }
}

/**
 * The order matters: "a:b" says that a follows b, and "b:a" the reverse.
 */
const pair = (from: string, to: string) => `${from}:${to}`;

function newestFirst(follows: Follow[]): Follow[] {
  // The sort is stable, so reversing first puts the later of two equal times in front. A and B at
  // 5 and C at 7 come out as C, B, A.
  return follows.toReversed().toSorted((a, b) => b.createdAt - a.createdAt);
}
