/*
 * Turns the frames of the live socket into news messages and keeps the unread notices up to date.
 * `start` ties all of it to a scope: readable frames go out through `messages`, which
 * `unreadNotices` hears too, while a change of the connection's status may ask the server for the
 * notices again. The socket follows the signed-in account, and the app's return and the network's
 * events wake or drop it.
 */
import { reaction } from "mobx";
import { session } from "../api/Session";
import { Broadcast } from "../kernel/Broadcast";
import { isRecord } from "../kernel/RecordReader";
import type { Scope } from "../kernel/Scope";
import { appLifecycle } from "../platform/appLifecycle";
import { appUser } from "./appUser";
import { unreadNotices } from "./unreadNotices";
import { type ConnectionStatus, type SocketAccount, liveSocket } from "./LiveSocket";
import { readNewsMessage, type NewsMessage } from "./NewsMessage";

class LiveNews {
  readonly messages = new Broadcast<NewsMessage>();

  start(scope: Scope): void {
    const heard = (frame: unknown) => {
      const message = readNewsMessage(frame);
      if (message) this.messages.send(message);
      // Notices were read, perhaps on another device, or withdrawn.
      else if (isRecord(frame) && frame.type === "notices_changed") void unreadNotices.refresh();
    };
    // The listeners come before the reaction that binds the account, so that nothing from the
    // first connection is missed.
    scope.add(liveSocket.frames.listen(heard));
    scope.add(this.messages.listen((message) => unreadNotices.hear(message)));
    scope.add(reaction(() => liveSocket.status, askForNotices));

    // Ending the reaction below would only stop later changes, so the account that is still bound
    // has to be unbound here.
    scope.add(() => liveSocket.bind(undefined));
    scope.add(reaction(signedInAccount, (account) => liveSocket.bind(account), AT_ONCE));
    scope.add(appLifecycle.observe((state) => state === "resumed" && void liveSocket.wake()));
    const { signal } = scope;
    window.addEventListener("online", () => void liveSocket.wake(), { signal });
    window.addEventListener("offline", () => liveSocket.drop(), { signal });
  }
}

function askForNotices(status: ConnectionStatus): void {
  // Notices may have come while there was no connection.
  const mayHaveMissed = status === "connected";
  // The login may have ended on another device. `refresh` finds that out.
  const isRefused = status === "disconnected";
  // While reconnecting, it asks only if nothing is known yet. Otherwise the known state stays
  // until "connected".
  const hasFailedAtFirst = status === "reconnecting" && !unreadNotices.isKnown;
  if (mayHaveMissed || isRefused || hasFailedAtFirst) void unreadNotices.refresh();
}

/**
 * Without this, a reaction waits for the first change, and an account that is already signed in at
 * the start wouldn't be bound.
 */
const AT_ONCE = { fireImmediately: true };

/**
 * Gives undefined unless both parts are there. Each result is a new object, so the reaction binds
 * again whenever it recomputes an account, even with equal contents.
 */
function signedInAccount(): SocketAccount | undefined {
  const userId = appUser.id;
  const token = session.getAccessToken();
  return userId && token ? { userId, token } : undefined;
}

export const liveNews = new LiveNews();
