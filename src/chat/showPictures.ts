import { runInAction } from "mobx";
import type { OutgoingMessage } from "./OutgoingMessage";
import { localAddress } from "./pictureSize";

/** Shows pictures from this device, all at once and each in a place of its size, so that nothing moves later. */
export async function showPictures(messages: readonly OutgoingMessage[]): Promise<void> {
  const pictures = messages.flatMap((message) => message.picture ?? []);
  const addresses = new Map(
    await Promise.all(pictures.map(async (file) => [file, await localAddress(file)] as const)),
  );
  runInAction(() => {
    for (const message of messages)
      if (message.picture) message.showAt(addresses.get(message.picture)!);
  });
}
