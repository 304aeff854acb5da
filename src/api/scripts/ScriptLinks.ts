import { GStorage } from "../../storage/GStorage";
import { ownedKey } from "../../storage/owned";
import { session } from "../Session";

type Owner = string | undefined;

interface Links {
  readonly scriptId: string;
  /** The server's ids by the phone's. What the phone got from the server has one id for both. */
  readonly ids: Readonly<Record<string, string>>;
  /** The server's ids of what was removed here: no call removes it there. */
  readonly hidden: readonly string[];
  /**
   * The project that is being created for the script: its title, and the ids of those that were there before.
   * If the answer is lost, it is found again by these.
   */
  readonly asked?: { readonly title: string; readonly formerIds: readonly string[] } | undefined;
  /**
   * Parts whose records are being created, by the phone's ids. If an answer is lost, the record is found
   * again by the mark that is kept here.
   */
  readonly awaited?: Readonly<Record<string, string>>;
  /** For the list, since the server has only covers that it drew itself. */
  readonly coverImageUrl?: string | undefined;
  /** The phone has changes that this server has no call for, so that the last save couldn't send them. */
  readonly isAhead?: boolean;
}

const PREFIX = "links_";

const keyOf = (scriptId: string, owner: Owner) => ownedKey(PREFIX + scriptId, owner);

/**
 * Ties a script to its records on a server that gives the ids itself. On the phone the script and its parts
 * keep the ids that they were made with, so that pages, addresses and orders go on finding them; calls
 * name them by `serverIdOf`.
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

  /** Of all the signed-in person's scripts that have them. */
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

  /** Marks by the ids of parts. */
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

  /** By the server's ids. */
  get ownIds(): ReadonlyMap<string, string> {
    return new Map(Object.entries(this.#links.ids).map(([id, serverId]) => [serverId, id]));
  }

  isHidden(serverId: string): boolean {
    return this.#links.hidden.includes(serverId);
  }

  /** Begins them, or takes in what another tab has added. */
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

  /** The record stands for this part from now on, and for no other. */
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
      // A full phone must not keep the script from the server, too.
      .catch(() => {});
    this.#links = GStorage.projects.get(this.#key, former);
  }
}

/** By which the server knows a script of the signed-in person, or a part of one, once that is saved. */
export function serverIdOf(id: string): string {
  const found = ScriptLinks.all().map((links) => links.serverIdOf(id));
  return found.find((each) => each !== id) ?? id;
}
