import { GStorage } from "../../storage/GStorage";
import { ownedKey } from "../../storage/owned";
import { session } from "../Session";

type Owner = string | undefined;

interface Links {
  /** Maps the phone's ids to the server's. */
  readonly ids: Readonly<Record<string, string>>;
  /** The server's ids of parts that were removed on the phone. Some servers have no call to remove them. */
  readonly hidden: readonly string[];
  /** To find the script's new project if the server's answer is lost. */
  readonly asked?: { readonly title: string; readonly formerIds: readonly string[] } | undefined;
  /** The marks of new parts, to find them if the server's answer is lost. */
  readonly awaited?: Readonly<Record<string, string>>;
  readonly coverImageUrl?: string | undefined;
  readonly isAhead?: boolean;
}

const PREFIX = "links_";

/** Maps a script's ids on the phone to the server's. */
export class ScriptLinks {
  readonly #key: string;
  #links: Links;

  constructor(
    readonly scriptId: string,
    readonly owner: Owner,
  ) {
    this.#key = ownedKey(PREFIX + scriptId, owner);
    this.#links = GStorage.projects.get(this.#key, { ids: {}, hidden: [] });
  }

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

  /** Maps the server's ids to the phone's. */
  get ownIds(): ReadonlyMap<string, string> {
    return new Map(Object.entries(this.#links.ids).map(([id, serverId]) => [serverId, id]));
  }

  isHidden(serverId: string): boolean {
    return this.#links.hidden.includes(serverId);
  }

  open(): Promise<void> {
    return this.#change(() => ({}));
  }

  /**
   * Call this before the server creates the part `id`. If the answer is lost, the new record is found by its
   * `mark`.
   */
  expect(id: string, mark: string): Promise<void> {
    return this.#change(({ awaited }) => ({ awaited: { ...awaited, [id]: mark } }));
  }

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
      // Goes on if the phone's disk is full: the script must still get to the server.
      .catch(() => {});
    this.#links = GStorage.projects.get(this.#key, former);
  }
}

/** The server's id for a script, or for a part of one. */
export function serverIdOf(id: string): string {
  const found = ScriptLinks.all().map((links) => links.serverIdOf(id));
  return found.find((each) => each !== id) ?? id;
}
