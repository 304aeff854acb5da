/*
 * Checks that a failed first request leaves the membership unknown with an error, that a later
 * answer clears both, and that signing in as somebody else forgets it.
 */
import { expect, it } from "vitest";
import { useTestServer } from "../api/testServer";
import { ownMembership } from "./ownMembership";

const server = useTestServer({ samples: "people" });

it("shows no membership before the server has answered, nor the one of another person", async () => {
  await server.signIn(0);
  await server.fail({ path: "/api/v1/user/membership", status: 503 });
  await ownMembership.refresh();
  expect(ownMembership).toMatchObject({ isKnown: false, error: expect.any(Error) });

  await ownMembership.refresh();
  expect(ownMembership).toMatchObject({ isKnown: true, error: undefined, tier: "free" });
  // Nothing is refreshed after this, so the change of person alone has to drop the value.
  await server.signIn(1);
  expect(ownMembership.isKnown).toBe(false);
});
