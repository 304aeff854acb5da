import { isRecord, RecordReader } from "../../kernel/RecordReader";
import type { Scope } from "../../kernel/Scope";
import { services } from "../../kernel/ServiceLocator";
import { showNotification } from "../../platform/notifications";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { AppLinks } from "../AppLinks";
import { wssClient } from "../WssClient";

/** Shows pushes as a phone does. In a browser they come over the live socket. */
export const pushNotifications = {
  start(scope: Scope): void {
    scope.add(wssClient.frames.listen((frame) => void show(frame)));
  },
};

async function show(frame: unknown): Promise<void> {
  if (!isRecord(frame) || frame.type !== "notification") return;
  const record = new RecordReader(frame);
  const [title, body, route] = [record.text("title"), record.text("body"), record.text("route")];
  if (await showNotification({ title, body, route }).catch(() => false)) return;
  CustomSnackBar.showNotice(title, body, () => services.find(AppLinks).openExternalAppLink(route));
}
