import "fake-indexeddb/auto";
import { createElement } from "react";
import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import { environment } from "../../api/environment";
import type { StackHistory } from "../../kernel/BrowserHistory";
import { pages } from "../../kernel/PageStack";
import { RouteTable } from "../../kernel/RouteTable";
import { GStorage } from "../../storage/GStorage";
import { writeSetting } from "../../storage/settings";
import { ExternalLinks } from "./ExternalLinks";

environment.h5BaseUrl = "https://nimbo.test";

const build = () => createElement("p");
const names = ["/", "/home", "/create_post", "/deep-link-bridge"];
const table = new RouteTable(
  names.map((name) => ({ name, build })),
  { name: "/notfound", build },
);
const history: StackHistory = {
  marks: undefined,
  location: "/",
  push: () => {},
  replace: () => {},
  travel: async () => {},
  onTravelled: () => {},
};

let links: ExternalLinks;

beforeAll(() => GStorage.init());
beforeEach(async () => {
  await writeSetting("privacyAccepted", true);
  links = new ExternalLinks();
  pages.start(table, history);
  void pages.open("/create_post");
});

const settled = () => new Promise((resolve) => setTimeout(resolve));

/** The routes that are open, with the link that a bridge page was given. */
const open = () =>
  pages.entries.map(({ content }) => content.visit.parameters.rawLink ?? content.route);

it("opens a link over a fresh start page, once", async () => {
  links.open("看看 nimbo://post/5");
  links.open("https://nimbo.test/post/5");
  await settled();
  expect(open()).toEqual(["/home", "nimbo://post/5"]);
});

it("waits for consent, and then opens the newest", async () => {
  await writeSetting("privacyAccepted", false);
  links.open("/post/1");
  links.open("/post/2");
  await settled();
  expect(open()).toEqual(["/", "/create_post"]);
  await writeSetting("privacyAccepted", true);
  await links.openWaiting();
  expect(open()).toEqual(["/home", "/post/2"]);
});

it.each([
  ["lets go", true, ["/home", "/post/2"]],
  ["is to stay", false, ["/", "/create_post", "/post/2"]],
])(
  "lets an editor ask about its draft first; a second link isn't lost when it %s",
  async (_, answer, expected) => {
    let decide: ((answer: boolean) => void) | undefined;
    pages.top?.guardWith(() => new Promise((resolve) => (decide = resolve)));
    links.open("/post/1");
    await settled();
    links.open("/post/2");
    expect(open()).toEqual(["/", "/create_post"]);
    decide?.(answer);
    await settled();
    expect(open()).toEqual(expected);
  },
);

it("opens over a form that somebody has begun, without a question", async () => {
  const guard = vi.fn(() => true);
  pages.top?.guardWith(guard);
  pages.top?.stayWhile(() => true);
  links.open("/post/1");
  await settled();
  expect(open()).toEqual(["/", "/create_post", "/post/1"]);
  expect(guard).not.toHaveBeenCalled();
});

it("leaves everything as it is for a link that asks for nothing", async () => {
  for (const link of ["", "https://nimbo.test", "nimbo://", "wx12ab://oauth?code=1"])
    links.open(link);
  await settled();
  expect(open()).toEqual(["/", "/create_post"]);
});
