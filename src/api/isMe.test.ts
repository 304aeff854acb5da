/*
 * Checks that `isMe` accepts the ids by which a person may be known: the login's own, those noted
 * in its metadata, and those kept in the local cache. The first test swaps in a session with a
 * single metadata field, the second fills the cache and watches through a mobx reaction.
 */
import { reaction } from "mobx";
import { expect, it, onTestFinished, vi } from "vitest";
import { GStorage } from "../storage/GStorage";
import { hostedLogin } from "./HostedLogin";
import { appUserIdKey, isMe, ownProfileKey } from "./isMe";
import { session } from "./Session";
import { useTestServer } from "./testServer";

const server = useTestServer();

it.each([
  ["user_id", 42, "42"],
  ["userid", " 42 ", "42"],
  ["im_user_id", "42", "42"],
  ["imUserId", "42", "42"],
  ["id", "42", "42"],
  ["id", "null", undefined],
])("knows the person by the login's %s (%j)", async (name, value, id) => {
  await server.signIn();
  const notes = { user: { user_metadata: { [name]: value } } } as never;
  const spy = vi.spyOn(hostedLogin, "currentSession", "get").mockReturnValue(notes);
  onTestFinished(() => spy.mockRestore());
  // "7" is a stranger's id, and the text "null" must not count as an id even if it was noted.
  expect(["42", "null", "7"].filter(isMe)).toEqual(id ? [id] : []);
  expect(isMe(session.currentUser!.id)).toBe(true);
});

it("knows the person by what the API has told, and tells views of each change", async () => {
  await server.signIn();
  const loginId = session.currentUser!.id;
  const seen: boolean[] = [];
  // A reaction doesn't run for the first value, only when the result changes. So `seen` gets true
  // from the first `put`, nothing from the second, and false from the logout.
  const watch = reaction(
    () => isMe("told"),
    (isOwn) => seen.push(isOwn),
  );
  onTestFinished(watch);

  await GStorage.localCache.put(appUserIdKey(loginId), "told");
  await GStorage.localCache.put(ownProfileKey(loginId), { id: "shown" });
  expect(["told", "shown", ""].filter(isMe)).toEqual(["told", "shown"]);
  await session.logout();
  expect(["told", "shown", loginId, undefined].some(isMe)).toBe(false);
  expect(seen).toEqual([true, false]);
});
