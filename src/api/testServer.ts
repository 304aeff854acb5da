/*
 * Runs the server within the test process and gives tests the means to steer it. `useTestServer`
 * registers hooks, so it is called at the top of a test file: before the tests, the server listens
 * on a free port and the app gets its address and storage; after them, it closes.
 */
import "fake-indexeddb/auto";
import { afterAll, beforeAll } from "vitest";
import { createServer, type ServerOptions } from "../../server/createServer";
import type { OUTCOMES } from "../../server/generation/Tasks";
import { SAMPLE_PASSWORD, SAMPLE_PEOPLE } from "../../server/sample/people";
import { GStorage } from "../storage/GStorage";
import { environment } from "./environment";
import { loginWithPassword } from "./login";
import { session } from "./Session";

type Fault = {
  path: string;
  status?: number;
  delay_ms?: number;
  lose_answer?: boolean;
  times?: number;
};

export function useTestServer(options: Pick<ServerOptions, "samples" | "hasOwnCalls"> = {}) {
  let ahead = 0;
  const server = createServer({
    hasDevCalls: true,
    // `pass` raises `ahead`, which moves the server's time on without touching the clock of the
    // tests.
    clock: () => Date.now() + ahead,
    thinkingMs: 0,
    ...options,
  });

  beforeAll(async () => {
    environment.apiRootUrl = await server.listen({ host: "127.0.0.1", port: 0 });
    await GStorage.init();
  });
  afterAll(() => server.close());

  // Handed to the server directly, without `fetch`, so a test that replaces `fetch` can still
  // steer the server.
  const dev = (path: string, body: object) =>
    server.inject({ method: "POST", url: path, headers: { host: "127.0.0.1" }, payload: body });

  return {
    fail: (fault: Fault) => dev("/dev/faults", fault),
    setOutcome: (outcome: (typeof OUTCOMES)[number]) => dev("/dev/generation", { outcome }),
    endAllowance: (phone: string) => dev("/dev/allowance", { phone }),
    pass: (milliseconds: number) => void (ahead += milliseconds),
    expire: (phone: string) => dev("/dev/expire", { phone }),
    async signIn(index: 0 | 1 | 2 = 0): Promise<string> {
      const { phone } = SAMPLE_PEOPLE[index];
      await session.signIn(await loginWithPassword(phone, SAMPLE_PASSWORD));
      return phone;
    },
  };
}
