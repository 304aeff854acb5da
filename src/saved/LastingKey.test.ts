/*
 * Signs two people in by turns and checks who gets which key, with a new `LastingKey` in place of
 * a reload.
 */
import { expect, it } from "vitest";
import { useTestServer } from "../api/testServer";
import { LastingKey } from "./LastingKey";

const server = useTestServer({ samples: "people" });
/** Asks like a page that has just been loaded. */
const keyNow = () => new LastingKey("lottery").for();

it("keeps a person's key over a reload and a sign-out, until there is an answer", async () => {
  await server.signIn(0);
  const key = keyNow();
  expect(new LastingKey("exchange 1").for()).not.toBe(key);
  await server.signIn(1);
  expect(keyNow()).not.toBe(key);

  await server.signIn(0);
  const repeated = new LastingKey("lottery");
  // `for` also notes the owner whose key `renew` then drops, so it has to come first.
  expect(repeated.for()).toBe(key);
  repeated.renew();
  expect(keyNow()).not.toBe(key);
});
