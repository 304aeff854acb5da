/*
 * Lets a test run several devices in one process. Each call of `openDevice` loads fresh modules,
 * signs a person in, connects and returns handles to steer that device. The sockets and locks
 * below are shared by all devices, while the modules' own state is not.
 */
import { vi } from "vitest";
import { WebSocket as Line } from "ws";
import { SAMPLE_PASSWORD, SAMPLE_PEOPLE } from "../../server/sample/people";
import { environment } from "../api/environment";
import { Scope } from "../kernel/Scope";

/**
 * Holds the newest socket under the last part of its address, which `openDevice` looks up by the
 * person's id. A new connection replaces the former entry.
 */
const sockets = new Map<string, Socket>();

const locks = new Set<string>();
/**
 * Stands in for the browser's locks: a request only records its name, and the name stays until
 * `crash` deletes it.
 */
const navigator = {
  locks: {
    request: (name: string) => void locks.add(name),
    query: async () => ({ held: [...locks].map((name) => ({ name })) }),
  },
};

class Socket extends EventTarget {
  /**
   * While this is an array, incoming frames wait in it; a test can pass them to `hear` later, in
   * any order.
   */
  held: string[] | undefined;
  /** Whether frames are lost in both directions, though the connection seems open. */
  isDead = false;
  readonly #line: Line;

  constructor(address: string) {
    super();
    this.#line = new Line(address);
    sockets.set(address.split("/").at(-1)!, this);
    this.#line.on("open", () => this.dispatchEvent(new Event("open")));
    this.#line.on("message", (data) => {
      if (this.isDead) return;
      if (this.held) this.held.push(String(data));
      else this.hear(String(data));
    });
    this.#line.on("close", (code) =>
      this.dispatchEvent(Object.assign(new Event("close"), { code })),
    );
    // Node throws if an "error" event has no listener, which would end the test run.
    this.#line.on("error", () => {});
  }

  hear = (data: string) => this.dispatchEvent(new MessageEvent("message", { data }));
  send = (text: string) => void (this.isDead || this.#line.send(text));
  close = () => this.#line.terminate();
}

/**
 * Loads another copy of the app's modules, and signs in a sample person. All copies share one storage, like
 * the tabs of a browser.
 */
export async function openDevice(index: number) {
  // Read before the modules are reset, since the fresh copy of `environment` has to be given the
  // same address.
  const { apiRootUrl } = environment;
  vi.stubGlobal("WebSocket", Socket);
  vi.stubGlobal("navigator", navigator);
  vi.resetModules();
  const { environment: addresses } = await import("../api/environment");
  const { GStorage } = await import("../storage/GStorage");
  const { session } = await import("../api/Session");
  const { loginWithPassword } = await import("../api/login");
  const { appUser } = await import("../services/appUser");
  const { liveSocket } = await import("../services/LiveSocket");
  const { tabId } = await import("../platform/openTabs");
  const { DmRepository } = await import("./DmRepository");
  addresses.apiRootUrl = apiRootUrl;
  await GStorage.init();

  const { id, phone } = SAMPLE_PEOPLE[index]!;
  const signIn = async () => session.signIn(await loginWithPassword(phone, SAMPLE_PASSWORD));
  await signIn();
  appUser.start(new Scope());
  // `connect` relies on `appUser.id`, so it must wait until the id is there.
  await vi.waitUntil(() => appUser.id, { interval: 5, timeout: 10_000 });
  const disconnect = () => liveSocket.bind(undefined);
  const connect = () => {
    liveSocket.bind({ userId: appUser.id!, token: session.getAccessToken()! });
    return liveSocket.wake();
  };
  await connect();
  const socket = () => sockets.get(id)!;
  return {
    id,
    accountId: session.currentUser!.id,
    connect,
    disconnect,
    liveSocket,
    DmRepository,
    socket,
    async comeBack() {
      await session.endLogin();
      await signIn();
    },
    // A browser frees the locks of a tab that dies. Nobody signs out here, so what the device has
    // stored stays.
    crash() {
      locks.delete(`tab ${tabId}`);
      disconnect();
    },
  };
}
