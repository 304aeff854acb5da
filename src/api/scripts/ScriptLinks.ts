import { GStorage } from "../../storage/GStorage";
import { ownedKey } from "../../storage/owned";
import { session } from "../Session";

type Owner = string | undefined;

interface Links {
  readonly scriptId: string;
  /**
   * The server's id for each of the phone's. Parts that came from the server have the same id in both places,
   * and aren't listed.
   */
  readonly ids: Readonly<Record<string, string>>;
  /** The server's ids of parts that were removed on the phone. The server has no call to remove them. */
  readonly hidden: readonly string[];
  /**
   * Set while the script's project is being created. If the answer is lost, the project is recognised by its
   * title, and by not being among the `formerIds`.
   */
  readonly asked?: { readonly title: string; readonly formerIds: readonly string[] } | undefined;
  /**
   * The parts whose records are being created, each by its id on the phone. If an answer is lost, the record
   * is found by the mark that is stored here.
   */
  readonly awaited?: Readonly<Record<string, string>>;
  /** The cover for the list of scripts. The server stores only covers that it drew itself. */
  readonly coverImageUrl?: string | undefined;
  /** Whether the last save had to leave out changes, because the server has no call for them. */
  readonly isAhead?: boolean;
}

const PREFIX = "links_";

const keyOf = (scriptId: string, owner: Owner) => ownedKey(PREFIX + scriptId, owner);

/**
 * Maps a script's ids to those of a server that assigns ids itself. On the phone the script and its parts
 * keep their first ids, so that open pages, addresses and jobs still find them. Calls use `serverIdOf`.
 */
export class ScriptLinks {
  readonly #key: string;
  #links: Links;

  constructor(
    readonly scriptId: string,
    readonly owner: Owner,
  ) {
    this.#key = keyOf(scriptId, owner);
    this.#links = GStorage.projects.get(this.#key, { scriptId, ids: {}, hidden: [] });
  }

  /** The links of all the signed-in person's scripts that have some. */
  static all(): ScriptLinks[] {
    const owner = session.currentUser?.id;
    const end = ownedKey("", owner);
    return GStorage.projects
      .keys()
      .filter((key) => key.startsWith(PREFIX) && key.endsWith(end))
      .map((key) => new ScriptLinks(key.slice(PREFIX.length, -end.length), owner));
  }

  get exist(): boolean {
    return GStorage.projects.get(this.#key) !== undefined;
  }

  get projectId(): string {
    return this.serverIdOf(this.scriptId);
  }

  get asked(): Links["asked"] {
    return this.#links.asked;
  }

  get awaited(): [id: string, mark: string][] {
    return Object.entries(this.#links.awaited ?? {});
  }

  get coverImageUrl(): string | undefined {
    return this.#links.coverImageUrl;
  }

  get isAhead(): boolean {
    return this.#links.isAhead ?? false;
  }

  serverIdOf(id: string): string {
    return this.#links.ids[id] ?? id;
  }

  /** The phone's ids, by the server's. */
  get ownIds(): ReadonlyMap<string, string> {
    return new Map(Object.entries(this.#links.ids).map(([id, serverId]) => [serverId, id]));
  }

  isHidden(serverId: string): boolean {
    return this.#links.hidden.includes(serverId);
  }

  /** Stores the links if they are new, and reads what another tab has added to them. */
  open(): Promise<void> {
    return this.#change(() => ({}));
  }

  /**
   * To be called before a part's record is created. If the answer is lost, any tab can find the record by its
   * mark.
   */
  expect(id: string, mark: string): Promise<void> {
    return this.#change(({ awaited }) => ({ awaited: { ...awaited, [id]: mark } }));
  }

  /** Ties a record on the server to this part, and to no other. */
  link(id: string, serverId: string): Promise<void> {
    return this.#change(({ ids, awaited: former = {} }) => {
      const awaited = Object.fromEntries(Object.entries(former).filter(([each]) => each !== id));
      const others = Object.entries(ids).filter(([, each]) => each !== serverId);
      return { ids: Object.fromEntries([...others, [id, serverId]]), asked: undefined, awaited };
    });
  }

  hide(serverIds: readonly string[]): Promise<void> {
    return this.#change(({ hidden }) => ({ hidden: [...new Set([...hidden, ...serverIds])] }));
  }

  show(serverId: string): Promise<void> {
    return this.#change(({ hidden }) => ({ hidden: hidden.filter((id) => id !== serverId) }));
  }

  note(notes: Pick<Links, "asked" | "coverImageUrl" | "isAhead">): Promise<void> {
    return this.#change(() => notes);
  }

  delete(): Promise<void> {
    return GStorage.projects.delete(this.#key);
  }

  async #change(edit: (links: Links) => Partial<Links>): Promise<void> {
    const former = this.#links;
    await GStorage.projects
      .change<Links>(this.#key, (links = former) => ({ ...links, ...edit(links) }))
      // Even if the phone's disk is full, the script must get to the server.
      .catch(() => {});
    this.#links = GStorage.projects.get(this.#key, former);
  }
}

/**
 * The server's id for a script of the signed-in person, or for a part of one. The same as on the phone if the
 * server has no other.
 */
export function serverIdOf(id: string): string {
  const found = ScriptLinks.all().map((links) => links.serverIdOf(id));
  return found.find((each) => each !== id) ?? id;
}
