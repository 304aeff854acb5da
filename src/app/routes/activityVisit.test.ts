/*
 * Sends addresses through a real route table before reading them, so the table's own decoding is
 * tested together with the choice between arguments, address and link.
 */
import { expect, it } from "vitest";
import { RouteTable } from "../../kernel/RouteTable";
import { readActivityVisit } from "./activityVisit";

/**
 * Only the name counts here: the tests look a route up and never build its page.
 */
const table = new RouteTable([{ name: "/activity-webview", build: () => null! }], null!);

function read(location: string, args?: object) {
  const { parameters } = table.find(location);
  return readActivityVisit({ location, parameters, arguments: args });
}

/**
 * Decoding this twice would turn `%2Fa%3Fb%3D1` into `/a?b=1`. The empty first code has to be
 * passed over for `K7`.
 */
const LINK = "https://h5.test/act?next=%2Fa%3Fb%3D1&user_code=&user_code=K7";

it("reads a link from the address as it was, with its own encoded query", () => {
  const visit = read(`/activity-webview?title=春节&url=${encodeURIComponent(LINK)}`);
  expect(visit).toMatchObject({ link: LINK, title: "春节", inviteCode: "K7" });
});

it("prefers the arguments, an empty title included", () => {
  const visit = read("/activity-webview?title=春节&user_code=no", {
    url: encodeURIComponent(LINK),
    title: "",
    userCode: " A1 ",
  });
  expect(visit).toMatchObject({ link: LINK, title: "活动", inviteCode: "A1" });
});

it("keeps the invitation of a visit whose link is missing", () => {
  expect(read("/activity-webview", { url: " ", user_code: "A1" })).toMatchObject({
    link: "",
    inviteCode: "A1",
  });
});

// `100%` makes the decoding throw, `/setting` is no full URL, and the third one shows its scheme
// only once decoded.
it.each(["javascript:alert(1)", "data:text/html,hi", "javascript%3Aalert(1)", "100%", "/setting"])(
  "opens no %s",
  (url) => expect(read("/activity-webview", { url }).link).toBe(""),
);
