/*
 * Checks which answer function each kind of request is given, comparing the functions themselves
 * without running them. Rows that expect undefined are requests the worker leaves to the browser.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { answerFor } from "./answerFor";
import { answerImage } from "./answerImage";
import { answerAsset, answerPage } from "./appShell";

const HOME = "https://app.example";
const IMAGE = { destination: "image", mode: "no-cors" } as const;
const PAGE = { destination: "document", mode: "navigate" } as const;

// The build usually defines `BUILD`.
vi.hoisted(() => Object.assign(globalThis, { BUILD: "test" }));

// `answerFor` compares each address with `location.origin`, so the app's origin must be set before
// it is called.
beforeEach(() => void vi.stubGlobal("location", new URL(HOME)));

// The addresses test the edges: `/apis` only begins like the server path `/api`, and `/api/a.jpg`
// on another origin is still a picture.
it.each([
  ["a script of the app", `${HOME}/assets/index-1.js`, {}, answerAsset],
  ["a page", `${HOME}/setting/theme?a=1`, PAGE, answerPage],
  ["a page that sounds like the API", `${HOME}/apis`, PAGE, answerPage],
  ["a picture of ours", `${HOME}/media/a.jpg`, IMAGE, answerImage],
  ["a picture elsewhere", "https://media.example/api/a.jpg", IMAGE, answerImage],
  ["a call", `${HOME}/api/v1/user`, {}, undefined],
  ["a picture from a call", `${HOME}/api/v1/qr`, IMAGE, undefined],
  ["a login page", `${HOME}/auth/v1/authorize`, PAGE, undefined],
  ["a sent form", `${HOME}/publish`, { ...PAGE, method: "POST" }, undefined],
  [
    "a part of a video",
    `${HOME}/assets/a.mp4`,
    { headers: new Headers({ range: "0-" }) },
    undefined,
  ],
  ["a video", "https://media.example/a.mp4", { destination: "video" }, undefined],
  ["a picture within the page", "blob:https://app.example/1", IMAGE, undefined],
])("%s", (_, url, asked, answer) => {
  // A row's own fields override these defaults, so `{}` stands for a plain GET in CORS mode.
  const request = { method: "GET", mode: "cors", destination: "", headers: new Headers() } as const;
  expect(answerFor({ ...request, ...(asked as object), url })).toBe(answer);
});
