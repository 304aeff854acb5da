import { createAtom } from "mobx";
import { session } from "../api/Session";
import { GStorage } from "../storage/GStorage";
import { ownedKey } from "../storage/owned";

const MAX_KEYWORDS = 20;

/**
 * What a person searched for lately, newest first. Each account has its own history, and so has the
 * guest; views that read it follow its changes and those of the account.
 */
export class SearchHistoryStore {
  private readonly baseKey: string;
  private readonly changes = createAtom("SearchHistoryStore");

  /** Each search screen has its own `baseKey`. */
  constructor(baseKey: string) {
    this.baseKey = baseKey;
  }

  get keywords(): string[] {
    this.changes.reportObserved();
    const stored = GStorage.historyword.get<unknown>(this.key);
    return Array.isArray(stored) ? stored.map(String) : [];
  }

  add(keyword: string): Promise<void> {
    const added = keyword.trim();
    if (!added) return Promise.resolve();
    return this.save([added, ...this.without(added)].slice(0, MAX_KEYWORDS));
  }

  remove(keyword: string): Promise<void> {
    return this.save(this.without(keyword));
  }

  clear(): Promise<void> {
    return this.save([]);
  }

  private get key(): string {
    return ownedKey(this.baseKey, session.currentUser?.id);
  }

  private without(keyword: string): string[] {
    return this.keywords.filter((other) => other !== keyword);
  }

  private save(keywords: string[]): Promise<void> {
    const written = GStorage.historyword.put(this.key, keywords);
    this.changes.reportChanged();
    return written;
  }
}
