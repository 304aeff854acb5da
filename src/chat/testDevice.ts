import { vi } from "vitest";
import { WebSocket as Line } from "ws";
import { SAMPLE_PASSWORD, SAMPLE_PEOPLE } from "../../server/sample/people";
import { HttpString } from "../api/HttpString";

/** By their address, which is each person's own. */
const lines = new Map<string, Line>();

/** Those of all open tabs. */
const locks = new Set<string>();
const navigator = {
  locks: {
    request: (name: string) => void locks.add(name),
    query: async () => ({ held: [...locks].map((name) => ({ name })) }),
  },
};

/** The browser's socket over a real connection, which a test can cut. */
class Socket extends EventTarget {
  readonly #line: Line;

  constructor(address: string) {
    super();
    this.#line = new Line(address);
    lines.set(address, this.#line);
    this.#line.on("open", () => this.dispatchEvent(new Event("open")));
    this.#line.on("message", (text) =>
      this.dispatchEvent(new MessageEvent("message", { data: String(text) })),
    );
    this.#line.on("close", (code) =>
      this.dispatchEvent(Object.assign(new Event("close"), { code })),
    );
    this.#line.on("error", () => {});
  }

  send = (text: string) => this.#line.send(text);
  close = () => this.#line.terminate();
}

/** The app on a device of its own, beside those that run already, with a sample person signed in. */
export async function openDevice(index: number) {
  const { apiRootUrl } = HttpString;
  vi.stubGlobal("WebSocket", Socket);
  vi.stubGlobal("navigator", navigator);
  vi.resetModules();
  const { HttpString: addresses } = await import("../api/HttpString");
  const { GStorage } = await import("../storage/GStorage");
  const { session } = await import("../api/Session");
  const { loginWithPassword } = await import("../api/login");
  const { wssClient } = await import("../services/WssClient");
  const { DmRepository } = await import("./DmRepository");
  addresses.apiRootUrl = apiRootUrl;
  await GStorage.init();

  const { id, phone } = SAMPLE_PEOPLE[index]!;
  await session.signIn(await loginWithPassword(phone, SAMPLE_PASSWORD));
  wssClient.bind({ userId: id, token: session.getAccessToken()! });
  await wssClient.wake();
  const cut = () => [...lines].find(([address]) => address.endsWith(id))?.[1].terminate();
  return { id, session, wssClient, DmRepository, cut };
}
