/*
 * Checks what links from outside do to the page stack: when it starts afresh, when it is kept, and
 * when a link waits or is dropped. The real stack runs on a small route table and a history whose
 * methods do nothing, with "/create_post" open above "/" before each test. The fake IndexedDB is
 * loaded ahead of the modules that deal with storage.
 */
import "fake-indexeddb/auto";
import { createElement } from "react";
import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import { environment } from "../../api/environment";
import type { StackHistory } from "../../kernel/BrowserHistory";
import type { PageEntry } from "../../kernel/PageEntry";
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
  // A new instance has no memory of the last link. With a shared one, "/post/1" in the second row
  // below would count as a repeat if it came within 1500 ms.
  links = new ExternalLinks();
  pages.start(table, history);
  void pages.open("/create_post");
});

const neverAsked = vi.fn(() => true);

/**
 * A bridge page is listed by the link that it carries, other pages by their route.
 */
const open = () =>
  pages.entries.map(({ content }) => content.visit.parameters.rawLink ?? content.route);

it("opens a link over a fresh start page, once", () => {
  links.open("看看 nimbo://post/5");
  links.open("https://nimbo.test/post/5");
  expect(open()).toEqual(["/home", "nimbo://post/5"]);
});

it("waits for consent, and then opens the newest", async () => {
  await writeSetting("privacyAccepted", false);
  links.open("/post/1");
  // Takes the place of "/post/1", since there is room for one waiting link.
  links.open("/post/2");
  expect(open()).toEqual(["/", "/create_post"]);
  await writeSetting("privacyAccepted", true);
  // The watcher on the setting is set up in startLinks, which does not run here.
  links.openWaiting();
  expect(open()).toEqual(["/home", "/post/2"]);
});

it.each([
  ["asks before it is left", (page: PageEntry) => page.guardWith(neverAsked)],
  ["is in the middle of its steps", (page: PageEntry) => page.stepBackWith(neverAsked)],
  ["has something that the user has begun", (page: PageEntry) => page.stayWhile(() => true)],
])("opens above all pages, without asking, if one of them %s", (_, begin) => {
  begin(pages.top!);
  // Moves the begun page below the top, where it must still keep the stack from being reset.
  void pages.open("/home");
  links.open("/post/1");
  expect(open()).toEqual(["/", "/create_post", "/home", "/post/1"]);
  expect(neverAsked).not.toHaveBeenCalled();
});

it("ignores a link that names no page", () => {
  // The two bare addresses read as "/home", and the last link is WeChat's own traffic.
  for (const link of ["", "https://nimbo.test", "nimbo://", "wx12ab://oauth?code=1"])
    links.open(link);
  expect(open()).toEqual(["/", "/create_post"]);
});
