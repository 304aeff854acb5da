import type { Account, Accounts } from "../people/Accounts";
import type { Relations } from "../people/Relations";
import type { AskedPage } from "../pageOf";
import type { Post } from "./Post";
import type { Clue, Posts, Wanted } from "./Posts";
import { singleWordsIn, wordsIn } from "./words";

/** How many searches are remembered, for their next pages. */
const REMEMBERED = 200;

const FIT = { bio: 1, part: 2, beginning: 3, name: 4 };

export interface Query {
  readonly keyword: string;
  readonly visitorId: string | undefined;
}

export interface FoundPerson {
  readonly person: Account;
  readonly fans: number;
}

export class Search {
  /** The ids of the posts that each search has found, in their order. The search used last comes last. */
  private readonly rankings = new Map<string, readonly string[]>();

  constructor(
    private readonly posts: Posts,
    private readonly accounts: Accounts,
    private readonly relations: Relations,
  ) {}

  /**
   * The first page decides the order of the posts. Later pages keep to it while it is remembered, so that no
   * post comes twice.
   */
  findPosts(
    { keyword, visitorId }: Query,
    kinds: Pick<Wanted, "scopes" | "contentTypes">,
    { page, size }: AskedPage,
  ): { posts: Post[]; total: number } {
    const wanted = { ...kinds, visitorId };
    const key = JSON.stringify([visitorId, keyword, kinds]);
    const known = page > 1 ? this.rankings.get(key) : undefined;
    const ids = known ?? this.rank(wanted, keyword);
    this.remember(key, ids);

    const onPage = ids.slice((page - 1) * size, page * size);
    const { posts } = this.posts.find({ ...wanted, ids: onPage }, "given", { page: 1, size });
    return { posts, total: ids.length };
  }

  /** With `isBesidePosts`, leaves out people who have the keyword only in their bio. */
  findPeople({ keyword, visitorId }: Query, isBesidePosts: boolean): FoundPerson[] {
    const fans = this.relations.fanCounts();
    const hidden = new Set(visitorId && this.relations.hiddenFrom(visitorId));
    return this.accounts
      .all()
      .filter(({ id }) => !hidden.has(id))
      .map((person) => ({ person, fans: fans.get(person.id) ?? 0, fit: fitOf(person, keyword) }))
      .filter(({ fit }) => fit > (isBesidePosts ? FIT.bio : 0))
      .toSorted((a, b) => b.fit - a.fit || b.fans - a.fans);
  }

  private rank(wanted: Wanted, keyword: string): string[] {
    const ids = this.posts.ranked(wanted, this.clues(wordsIn(keyword)));
    return ids.length > 0 ? ids : this.posts.ranked(wanted, this.clues(singleWordsIn(keyword)));
  }

  private clues(words: readonly string[]): Clue[] {
    const people = this.accounts.all().map(({ id, name }) => ({ id, name: plain(name) }));
    return words.map((word) => ({
      word,
      authorIds: people.filter(({ name }) => name.includes(word)).map(({ id }) => id),
    }));
  }

  private remember(key: string, ids: readonly string[]): void {
    this.rankings.delete(key);
    this.rankings.set(key, ids);
    if (this.rankings.size > REMEMBERED) this.rankings.delete(this.rankings.keys().next().value!);
  }
}

function fitOf({ name, bio }: Account, keyword: string): number {
  const wanted = plain(keyword);
  if (plain(name) === wanted) return FIT.name;
  if (plain(name).startsWith(wanted)) return FIT.beginning;
  if (plain(name).includes(wanted)) return FIT.part;
  if (name.length > 1 && wanted.includes(plain(name))) return FIT.part;
  return plain(bio).includes(wanted) ? FIT.bio : 0;
}

/** Makes texts equal that differ only in case, in full-width letters or in spaces around them. */
const plain = (text: string) => text.normalize("NFKC").toLowerCase().trim();
