import type { DirectConversation, DirectMessage } from "../api/directMessages";
import { now } from "../kernel/clock";
import { files } from "../platform/files";
import { inOneTab } from "../platform/inOneTab";
import { openTabs, tabId } from "../platform/openTabs";
import { Vault } from "../platform/Vault";
import { fileToUpload } from "../upload/fileToUpload";
import { outboxOf, vaultOf } from "./destroyDmArchive";
import type { DmMessage } from "./DmMessage";
import { OutgoingMessage } from "./OutgoingMessage";
import { OutgoingPicture } from "./OutgoingPicture";

/** Per conversation. */
const KEPT_MESSAGES = 300;

const DAY_MS = 24 * 60 * 60_000;

interface KeptOutgoing {
  /** The `content` of a picture that isn't uploaded yet is the path of its file. */
  readonly message: DmMessage;
  readonly afterSeq: number;
  /** The id of the tab that is or was sending the message. Empty if the message has failed. */
  readonly tabId: string;
}

/** Pictures that aren't uploaded yet are stored without encryption. */
export class DmArchive {
  readonly #accountId: string;
  #vault: Vault;

  constructor(accountId: string) {
    this.#accountId = accountId;
    this.#vault = new Vault(vaultOf(accountId));
  }

  /** Call this after a new login, since a sign-out in another tab may have destroyed the vault. */
  reopen(): void {
    this.#vault = new Vault(vaultOf(this.#accountId));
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

  /** Returns the failed messages and those that a closed tab was sending. */
  takeOutgoing(): Promise<OutgoingMessage[]> {
    return inOneTab(`outgoing messages of ${this.#accountId}`, async () => {
      const all = (await this.#read("outgoing")) as KeptOutgoing[];
      const open = await openTabs(all.map((outgoing) => outgoing.tabId));
      const left = all.filter((outgoing) => !open.has(outgoing.tabId));
      const underWay = left.filter((outgoing) => outgoing.tabId);
      if (underWay.length > 0)
        await this.#vault.change({
          put: underWay.map((outgoing) => outgoingEntry({ ...outgoing, tabId })),
        });
      const messages = await Promise.all(left.map(readOutgoing));
      return messages.toSorted((a, b) => timeOf(a) - timeOf(b));
    });
  }

  async keepConversations(records: readonly DirectConversation[]): Promise<void> {
    await this.#vault.change({ put: records.map(conversationEntry) });
  }

  async keep(
    record: DirectConversation,
    messages: readonly DmMessage[],
    arrived: readonly OutgoingMessage[],
  ): Promise<void> {
    const peerId = record.peer.id;
    const oldest = (record.latest?.seq ?? 0) - KEPT_MESSAGES + 1;
    // `seq` is part of the key, so messages without one aren't stored.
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
    messages: readonly OutgoingMessage[],
  ): Promise<void> {
    const kept = messages.map(({ message, afterSeq, picture }): KeptOutgoing => {
      const content = picture ? this.#pathOf(picture) : message.content;
      const isUnderWay = message.status === "sending";
      return { message: { ...message, content }, afterSeq, tabId: isUnderWay ? tabId : "" };
    });
    await this.#vault.change({ put: [conversationEntry(record), ...kept.map(outgoingEntry)] });
  }

  async deleteOutgoing({ message, picture }: OutgoingMessage): Promise<void> {
    await this.#vault.change({ delete: [["outgoing", message.clientMessageId]] });
    if (picture) await this.deletePicture(picture);
  }

  async keepPicture(picture: OutgoingPicture): Promise<void> {
    await files.write(this.#pathOf(picture), picture.file);
  }

  async deletePicture(picture: OutgoingPicture): Promise<void> {
    await files.delete(this.#pathOf(picture));
  }

  /** If the app ends at the wrong moment, a picture may remain without its message. */
  async deleteStrayPictures(): Promise<void> {
    const outgoing = JSON.stringify(await this.#read("outgoing"));
    for (const path of await files.list(outboxOf(this.#accountId))) {
      const picture = outgoing.includes(path) ? undefined : await files.read(path);
      // Spares pictures younger than a day: their message may have been stored after `outgoing` was read.
      if (picture && now() - picture.lastModified > DAY_MS) await files.delete(path);
    }
  }

  #pathOf({ file }: OutgoingPicture): string {
    return `${outboxOf(this.#accountId)}/${file.name}`;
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

async function readOutgoing({ message, afterSeq }: KeptOutgoing): Promise<OutgoingMessage> {
  const isFile = message.type === "image" && message.content.startsWith("/");
  const file = isFile ? await fileToUpload(message.content) : undefined;
  const draft = withDates(message);
  if (!file) return new OutgoingMessage(draft, afterSeq);
  return new OutgoingMessage({ ...draft, content: "" }, afterSeq, new OutgoingPicture(file));
}

const timeOf = ({ message }: OutgoingMessage) => message.createdAt.getTime();

const outgoingEntry = (kept: KeptOutgoing) =>
  [["outgoing", kept.message.clientMessageId], kept] as const;

const conversationEntry = (record: DirectConversation) =>
  [["conversations", record.peer.id], record] as const;
