/*
 * Checks where the person's id comes from: the notes in the login's metadata, the API's reply, or
 * the login itself. Each test signs in, empties the cache and replaces `fetch`, then starts the
 * service and polls the id until it has been stored.
 */
import { expect, it, onTestFinished, vi } from "vitest";
import { hostedLogin } from "../api/HostedLogin";
import { session } from "../api/Session";
import { useTestServer } from "../api/testServer";
import { Scope } from "../kernel/Scope";
import { onServersReturn } from "../platform/serversReturn";
import { GStorage } from "../storage/GStorage";
import { appUser } from "./appUser";

// Never calls back by itself. The last test takes the callback from the recorded calls and runs it
// by hand.
vi.mock("../platform/serversReturn", () => ({ onServersReturn: vi.fn(() => () => {}) }));

const server = useTestServer();

const WHOLE = { userId: "noted", nickname: "林", avatar: "https://pictures.example/lin" };

/**
 * Signs in before `fetch` is replaced, so the sign-in isn't answered by a test's reply. The cache
 * is emptied because an id stored by an earlier test would be read at once. Returns the spy, for
 * the caller to set the replies.
 */
async function prepare(user_metadata: object) {
  await server.signIn();
  await GStorage.localCache.clear();
  onTestFinished(() => void vi.restoreAllMocks());
  vi.spyOn(hostedLogin, "currentSession", "get").mockReturnValue({
    user: { user_metadata },
  } as never);
  return vi.spyOn(globalThis, "fetch");
}

/**
 * Ends the scope after the test, so that listeners of one test don't run in the next.
 */
function start(): void {
  const scope = new Scope();
  onTestFinished(() => scope.end());
  appUser.start(scope);
}

it.each([
  ["whole notes", WHOLE, { user_id: "told" }, "noted"],
  [
    "notes whose second picture has an address",
    { id: 5, name: "林", head_url: "lin.png", face_url: WHOLE.avatar },
    { id: 7 },
    "5",
  ],
  ["the API before notes without a picture", { ...WHOLE, avatar: "lin.png" }, { id: 7 }, "7"],
  [
    "the innermost record",
    {},
    { data: { data: { id: 1, user_info: { userid: "told" } } } },
    "told",
  ],
  ["a record with empty data in it", {}, { data: { id: 7, data: {} } }, "7"],
  ["the notes where the API names none", { id: "noted" }, { data: {} }, "noted"],
  ["the login where nobody names one", {}, { data: {} }, undefined],
])("takes the id from %s", async (_source, notes, reply, id) => {
  (await prepare(notes)).mockResolvedValue(Response.json(reply));
  start();
  // An expected `undefined` stands for the login's own id, which is known only after the sign-in.
  await expect.poll(() => appUser.id).toBe(id ?? session.currentUser!.id);
});

it("uses the login's id until the API answers, and the API's id from then on", async () => {
  const network = (await prepare({})).mockRejectedValue(new TypeError("offline"));
  const retries = vi.mocked(onServersReturn).mock.calls;
  start();
  await expect.poll(() => appUser.id).toBe(session.currentUser!.id);
  // Answers just one request. Later ones are refused again, which the second start below relies
  // on.
  network.mockResolvedValueOnce(Response.json({ user_id: "told" }));
  retries[0]![0]();
  await expect.poll(() => appUser.id).toBe("told");

  start();
  // A second entry shows that the new attempt has failed too. Only then does the next check prove
  // that a failure leaves the API's id in place rather than putting the login's id over it.
  await expect.poll(() => retries).toHaveLength(2);
  expect(appUser.id).toBe("told");
});
