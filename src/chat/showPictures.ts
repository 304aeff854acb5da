import { runInAction } from "mobx";
import { bestEffort } from "../kernel/bestEffort";
import type { OutgoingMessage } from "./OutgoingMessage";
import { sizeMark } from "./pictureSize";

/**
 * Shows pictures that only this device has: at once their places, all together and of their final sizes, and
 * each picture as soon as it is small enough for the phone to show many.
 */
export async function showPictures(messages: readonly OutgoingMessage[]): Promise<void> {
  const marks = await Promise.all(
    messages.map(async ({ picture }) => (picture ? sizeMark(picture.file) : "")),
  );
  runInAction(() => messages.forEach((message, index) => message.showAt(marks[index]!)));
  for (const [index, message] of messages.entries()) {
    const show = (file: File) => message.showAt(URL.createObjectURL(file) + marks[index]!);
    // The message itself says why one can't be shown.
    bestEffort(message.picture?.prepare().then(show));
  }
}
