/*
 * Uploads three pictures together, disturbs the middle one, and checks that only a fault of the
 * picture itself removes it from the text. Mocks take away the waiting and whatever needs a
 * browser. Requests pass through the mocked `sendRequest`, where `meddle` may answer in place of
 * the test server, throw, or return undefined to let the request through.
 */
import { expect, it, vi } from "vitest";
import { session } from "../../../api/Session";
import { useTestServer } from "../../../api/testServer";
import { Scope } from "../../../kernel/Scope";
import type { Sending } from "../../../upload/sendRequest";
import { ArrivingPictures } from "./ArrivingPictures";

let meddle: () => Promise<Response | undefined>;

vi.mock("../../../kernel/pause", () => ({ pause: async () => {} }));
vi.mock("../../../platform/networkReturns", () => ({ networkReturns: async () => {} }));
// These functions don't run in Node.js.
vi.mock("../../../platform/probeNetworkReachable", () => ({
  probeNetworkReachable: async () => true,
}));
vi.mock("../../../media/filesInUse", () => ({ filesInUse: { hold: () => () => {} } }));
vi.mock("../../../media/limitImageSize", () => ({
  limitImageSize: async (picture: File) => {
    if ((await picture.text()) === "unreadable") throw new Error("这张图片打不开");
    return picture;
  },
}));
vi.mock("../../../upload/sendRequest", () => ({
  sendRequest: async (sending: Sending) => {
    // Recognises the picture by its content, so the first and third always go straight to the
    // server.
    const isSecond = (await sending.body?.text()) === "second";
    const answer = (isSecond && (await meddle())) || (await fetch(sending.url, sending));
    const text = await answer.text();
    return { status: answer.status, text, header: (name: string) => answer.headers.get(name) };
  },
}));

const server = useTestServer({ samples: "people" });

/**
 * Builds a new response for each call, since a body can be read only once and one case is refused
 * three times.
 */
const refusal = (status: number, code: string) => async () =>
  new Response(`<Error><Code>${code}</Code></Error>`, { status });
const breakLine = () => Promise.reject(new DOMException("", "NetworkError"));
/**
 * Returns undefined, so the request is still sent, but after the login has ended. The new login is
 * not awaited, so the request doesn't wait for it.
 */
async function expire(): Promise<undefined> {
  await session.endLogin();
  void server.signIn();
}

it.each([
  ["whose connection breaks again and again", "second", 40, breakLine, false],
  ["for which the storage has no room yet", "second", 3, refusal(507, "no_room"), false],
  ["whose person has to log in again", "second", 1, expire, false],
  ["that the storage finds too large", "second", 1, refusal(400, "EntityTooLarge"), true],
  ["that can't be opened", "unreadable", 0, breakLine, true],
])("judges a picture %s by itself", async (_, content, times, trouble, isRefused) => {
  await server.signIn();
  let troubles = 0;
  // With `times` at 3, the second picture's first three requests meet trouble and the fourth gets
  // through.
  meddle = async () => (troubles++ < times ? trouble() : undefined);
  const refuse = vi.fn();
  const pictures = new ArrivingPictures(new Scope(), refuse);
  const names = ["first", content, "third"].map((text) =>
    pictures.take(new File([text], `${text}.png`)),
  );
  pictures.follow(names);
  // Turns undefined once no upload is left, whether the pictures arrived or were given up.
  await expect.poll(() => pictures.progress).toBeUndefined();
  // Until a picture is on the server, its place is a name or path on the phone.
  const missing = names.filter((name) => !pictures.placeOf(name).startsWith("http"));
  expect(missing).toEqual(isRefused ? [names[1]] : []);
  expect(refuse.mock.calls.flat()).toEqual(missing);
});
