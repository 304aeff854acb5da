/*
 * Shows notification frames from the live socket. Each frame is tried as a system notification
 * first, and a notice inside the app stands in if that fails. Frames of other types are ignored.
 */
import { isRecord, RecordReader } from "../../kernel/RecordReader";
import type { Scope } from "../../kernel/Scope";
import { services } from "../../kernel/ServiceLocator";
import { appLifecycle } from "../../platform/appLifecycle";
import { showNotification } from "../../platform/notifications";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { AppLinks } from "../AppLinks";
import { liveSocket } from "../LiveSocket";

/** A browser gets pushes over the live socket. */
export const pushNotifications = {
  start(scope: Scope): void {
    scope.add(liveSocket.frames.listen((frame) => void show(frame)));
  },
};

async function show(frame: unknown): Promise<void> {
  if (!isRecord(frame) || frame.type !== "notification") return;
  const record = new RecordReader(frame);
  const [title, body, route] = [record.text("title"), record.text("body"), record.text("route")];
  const isForBackground = record.flag("in_background");
  // With the app in front, a message meant for the background is dropped before anything is shown.
  if (isForBackground && appLifecycle.state === "resumed") return;
  const isShown = await showNotification({ title, body, route }).catch(() => false);
  // An error above counts as not shown. A background message gets no notice in its place.
  if (isShown || isForBackground) return;
  CustomSnackBar.showNotice(title, body, () => services.find(AppLinks).openExternalAppLink(route));
}
