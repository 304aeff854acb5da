import { runInAction } from "mobx";
import { bestEffort } from "../kernel/bestEffort";
import type { OutgoingMessage } from "./OutgoingMessage";
import { sizeMark } from "./pictureSize";

/** Full-size photos would take too much memory. */
export async function showPictures(messages: readonly OutgoingMessage[]): Promise<void> {
  const marks = await Promise.all(
    messages.map(async ({ picture }) => (picture ? sizeMark(picture.file) : "")),
  );
  runInAction(() => messages.forEach((message, index) => message.showAt(marks[index]!)));
  for (const message of messages) {
    // The browser may not have known the size of the original.
    const show = async (file: File) =>
      message.showAt(URL.createObjectURL(file) + (await sizeMark(file)));
    // Ignores a picture that can't be opened: its message fails.
    bestEffort(message.picture?.prepare().then(show));
  }
}
