import { reaction } from "mobx";
import { session } from "../api/Session";
import { Broadcast } from "../kernel/Broadcast";
import { isRecord } from "../kernel/RecordReader";
import type { Scope } from "../kernel/Scope";
import { appLifecycle } from "../platform/appLifecycle";
import { unreadNotices } from "./unreadNotices";
import { type WssAccount, wssClient } from "./WssClient";
import { readTextMessage, type WssTextMessageEvent } from "./WssTextMessageEvent";

/** Keeps the socket with whoever is signed in, and tells of the news that arrives on it. */
class WssService {
  readonly textMessages = new Broadcast<WssTextMessageEvent>();

  start(scope: Scope): void {
    const heard = (frame: unknown) => {
      const message = readTextMessage(frame);
      if (message) this.textMessages.send(message);
      // Something was read on another device, or taken back.
      else if (isRecord(frame) && frame.type === "notices_changed") void unreadNotices.refresh();
    };
    scope.add(wssClient.frames.listen(heard));
    scope.add(this.textMessages.listen((message) => unreadNotices.hear(message)));
    // News may have come while nobody listened.
    scope.add(
      reaction(
        () => wssClient.isConnected,
        (connected) => connected && void unreadNotices.refresh(),
      ),
    );
    // The login may have been ended on another device. Any call finds out, and asks for a new one.
    scope.add(
      reaction(
        () => wssClient.status === "disconnected",
        (isRefused) => isRefused && void unreadNotices.refresh(),
      ),
    );

    scope.add(() => wssClient.bind(undefined));
    scope.add(reaction(signedInAccount, (account) => wssClient.bind(account), AT_ONCE));
    scope.add(
      appLifecycle.observe((state) => state === "resumed" && void this.refreshConnection()),
    );
    const { signal } = scope;
    window.addEventListener("online", () => void this.refreshConnection(), { signal });
    window.addEventListener("offline", () => wssClient.drop(), { signal });
  }

  /** For whoever wants news now. Resolves once the connection lives, or can't be had at the moment. */
  refreshConnection(): Promise<void> {
    return wssClient.wake();
  }
}

const AT_ONCE = { fireImmediately: true };

function signedInAccount(): WssAccount | undefined {
  const userId = session.currentUser?.id;
  const token = session.getAccessToken();
  return userId && token ? { userId, token } : undefined;
}

export const wssService = new WssService();
