import type { DirectConversation, DirectMessage } from "../api/directMessages";
import { files } from "../platform/files";
import { openTabs, tabId } from "../platform/openTabs";
import { Vault } from "../platform/Vault";
import { fileToUpload } from "../upload/fileToUpload";
import { outboxOf, vaultOf } from "./destroyDmArchive";
import type { DmMessage } from "./DmMessage";
import type { OutgoingMessage } from "./OutgoingMessage";
import { nameWithSize } from "./pictureSize";

/** Of each conversation. The server has the rest. */
const KEPT_MESSAGES = 300;

const DAY_MS = 24 * 60 * 60_000;

/** An own message that the server may not have, as it was left. */
export interface KeptOutgoing {
  readonly message: DmMessage;
  readonly afterSeq: number;
  /** In which tab it is under way, if it is. */
  readonly tabId: string;
}

/**
 * What one account has on this device: conversations, their newest messages, and own ones that haven't
 * arrived. Encrypted, so that nobody else who uses the device finds a word of it. Without a database
 * there is nothing here, and messages go all the same.
 */
export class DmArchive {
  readonly #accountId: string;
  readonly #vault: Vault;
  /** Pictures for which the device has no room, by their addresses. They last as long as the page. */
  readonly #unkept = new Map<string, File>();

  constructor(accountId: string) {
    this.#accountId = accountId;
    this.#vault = new Vault(vaultOf(accountId));
  }

  async conversations(): Promise<DirectConversation[]> {
    const records = (await this.#read("conversations")) as DirectConversation[];
    return records.map((record) => ({
      ...record,
      latest: record.latest && withDates(record.latest),
    }));
  }

  async messages(peerId: string): Promise<DmMessage[]> {
    return ((await this.#read("messages", peerId)) as DmMessage[]).map(withDates);
  }

  /** In the order in which they were written. Those under way in another tab are that tab's business. */
  async outgoing(): Promise<KeptOutgoing[]> {
    const all = (await this.#read("outgoing")) as KeptOutgoing[];
    const others = await openTabs(all.map((outgoing) => outgoing.tabId));
    return all
      .filter((outgoing) => !others.has(outgoing.tabId))
      .map((outgoing) => ({ ...outgoing, message: withDates(outgoing.message) }))
      .toSorted((a, b) => a.message.createdAt.getTime() - b.message.createdAt.getTime());
  }

  async keepConversations(records: readonly DirectConversation[]): Promise<void> {
    await this.#vault.change({ put: records.map(conversationEntry) });
  }

  /** Keeps news of a conversation, and lets go of the own messages that have thereby arrived. */
  async keep(
    record: DirectConversation,
    messages: readonly DmMessage[],
    arrived: readonly OutgoingMessage[],
  ): Promise<void> {
    const peerId = record.peer.id;
    const oldest = (record.latest?.seq ?? 0) - KEPT_MESSAGES + 1;
    // Those without a place come from the server alone.
    const recent = messages.filter(({ seq }) => seq > 0 && seq >= oldest);
    await this.#vault.change({
      put: [
        conversationEntry(record),
        ...recent.map((message) => [["messages", peerId, message.seq], message] as const),
      ],
      delete: arrived.map(({ message }) => ["outgoing", message.clientMessageId]),
      deleteBefore: ["messages", peerId, oldest],
    });
  }

  async keepOutgoing(
    record: DirectConversation,
    { message, afterSeq }: OutgoingMessage,
  ): Promise<void> {
    const isUnderWay = message.status === "sending";
    const kept: KeptOutgoing = { message, afterSeq, tabId: isUnderWay ? tabId : "" };
    await this.#vault.change({
      put: [conversationEntry(record), [["outgoing", message.clientMessageId], kept]],
    });
  }

  /** Copies a picture to where it stays until it is uploaded, and gives its place. */
  async keepPicture(picture: File): Promise<string> {
    const [ending = ".jpg"] = /\.\w+$/.exec(picture.name) ?? [];
    const name = `${await nameWithSize(crypto.randomUUID(), picture)}${ending}`;
    const path = `${outboxOf(this.#accountId)}/${name}`;
    try {
      await files.documents.write(path, picture);
      return `/documents/${path}`;
    } catch {
      const address = `${URL.createObjectURL(picture)}#${name}`;
      this.#unkept.set(address, new File([picture], name, { type: picture.type }));
      return address;
    }
  }

  async picture(place: string): Promise<File | undefined> {
    return this.#unkept.get(place) ?? fileToUpload(place);
  }

  async deletePicture(place: string): Promise<void> {
    if (this.#unkept.delete(place)) URL.revokeObjectURL(place);
    else await files.documents.delete(place.replace(/^\/documents\//, ""));
  }

  /** Deletes what an earlier run left when it ended between two steps. */
  async deleteStrayPictures(): Promise<void> {
    const outgoing = JSON.stringify(await this.#read("outgoing"));
    for (const path of await files.documents.list(outboxOf(this.#accountId))) {
      const picture = outgoing.includes(path) ? undefined : await files.documents.read(path);
      // A new one may be just on its way into a message.
      if (picture && Date.now() - picture.lastModified > DAY_MS) await files.documents.delete(path);
    }
  }

  async #read(...path: string[]): Promise<unknown[]> {
    try {
      return await this.#vault.read(path);
    } catch (error) {
      console.warn("What was kept of direct messages can't be read", error);
      return [];
    }
  }
}

const withDates = <T extends DirectMessage>(message: T): T => ({
  ...message,
  createdAt: new Date(message.createdAt),
  readAt: message.readAt && new Date(message.readAt),
});

const conversationEntry = (record: DirectConversation) =>
  [["conversations", record.peer.id], record] as const;
