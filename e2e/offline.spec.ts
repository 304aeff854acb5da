/*
 * Checks what the app can still show once its service worker is active and the network is gone.
 * The first tests open pages and lists offline. The others load pictures from a small server of
 * their own, which notes each request in `asked`, so that a picture from the app's store can be
 * told from one that was downloaded again.
 */
import { once } from "node:events";
import { createServer, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import { expect, type Page, test } from "@playwright/test";
import { button, newPhone, openApp, signInBySms } from "./person";

// With service workers blocked, no registration would become active and `openKeptApp` would wait
// in vain.
test.use({ serviceWorkers: "allow" });

const PICTURE = Buffer.from("R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7", "base64");

async function openKeptApp(page: Page): Promise<void> {
  await openApp(page);
  // Asks the registration, since Firefox doesn't update `controller.state`.
  const worker = () =>
    page.evaluate(async () => (await navigator.serviceWorker.getRegistration())?.active?.state);
  // Going offline is only meaningful after this state, because the worker has then finished
  // installing and activating.
  await expect.poll(worker).toBe("activated");
}

test(
  "opens without a network, on pages that were never open too",
  { tag: "@firefox" },
  async ({ page, context }) => {
    await openKeptApp(page);
    await context.setOffline(true);
    // `goto` loads a whole document, so each of these addresses needs an answer without the
    // network, not just a change of view.
    await page.goto("/setting/theme");
    await expect(page.getByRole("heading", { name: "主题" })).toBeVisible();
    await page.goto("/login");
    await expect(page.getByPlaceholder("请输入手机号")).toBeVisible();
    await page.goto("/create_post");
    await expect(page.getByRole("heading", { name: "发布至首页" })).toBeVisible();
  },
);

test("a list that failed without a network loads when the network is back", async ({
  page,
  context,
}) => {
  await openKeptApp(page);
  await page.goto("/login");
  await signInBySms(page, newPhone());
  await context.setOffline(true);
  await page.goto("/messages/likes");
  await expect(button(page, "重试")).toBeVisible();
  await context.setOffline(false);
  // The retry button is never pressed. The list has to load by itself when the connection returns.
  await expect(page.getByText("暂无消息")).toBeVisible();
});

test.describe("a picture on another server", () => {
  let server: Server;
  let root: string;
  // Holds path and query of each request in the order of arrival, and starts empty for each test.
  let asked: string[];

  test.beforeEach(async () => {
    asked = [];
    server = createServer(({ url = "" }, reply) => {
      asked.push(url);
      const isOpen = url.startsWith("/open/");
      // Keeps the browser's HTTP cache from answering a repeated request, which would look like a
      // picture kept by the app.
      reply.setHeader("cache-control", "no-store");
      // Without this header a script gets only an opaque answer, whose status it can't read. It is
      // set before the refusal below, so a refusal under `/open/` stays readable.
      if (isOpen) reply.setHeader("access-control-allow-origin", "*");
      if (url.includes("Signature=expired")) return reply.writeHead(403).end("<Error/>");
      reply.setHeader("content-type", "image/gif").end(PICTURE);
    }).listen(0, "127.0.0.1");
    // Port 0 lets the system choose a free port, which is known only once the server listens.
    await once(server, "listening");
    root = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  });
  test.afterEach(() => void server.close());

  const shows = (page: Page, path: string) =>
    page.evaluate(async (url) => {
      const image = new Image();
      // Both listeners are in place before `src` is set, and the promise gives true for a decoded
      // picture and false for a failure.
      const seen = new Promise<boolean>((resolve) => {
        image.addEventListener("load", () => resolve(true));
        image.addEventListener("error", () => resolve(false));
      });
      image.src = url;
      document.body.append(image);
      return seen;
    }, root + path);

  for (const kind of ["open", "closed"]) {
    test(`is downloaded once, however it is signed (${kind} to readers)`, async ({
      page,
      context,
    }) => {
      await openKeptApp(page);
      expect(await shows(page, `/${kind}/a.gif?Expires=1&Signature=one`)).toBe(true);
      // Compared with the count after the first load rather than with 1, so it doesn't matter how
      // many requests that load took.
      const before = asked.length;
      expect(await shows(page, `/${kind}/a.gif?Signature=two&Expires=2`)).toBe(true);
      await context.setOffline(true);
      expect(await shows(page, `/${kind}/a.gif?Signature=three`)).toBe(true);
      expect(asked).toHaveLength(before);
      // This picture was never loaded, so its failure proves that the server is really out of
      // reach and that `a.gif` came from the store.
      expect(await shows(page, `/${kind}/b.gif`)).toBe(false);
    });
  }

  test("is loaded again after a refusal that the app couldn't read", async ({ page, context }) => {
    await openKeptApp(page);
    expect(await shows(page, "/closed/a.gif?Signature=expired")).toBe(false);
    // Both addresses differ only in the signature. If the unreadable refusal were taken for the
    // picture, this load would fail as well.
    expect(await shows(page, "/closed/a.gif?Signature=good")).toBe(true);
    await context.setOffline(true);
    expect(await shows(page, "/closed/a.gif?Signature=late")).toBe(true);
  });

  test("isn't kept when it was refused", async ({ page }) => {
    await openKeptApp(page);
    await shows(page, "/open/a.gif?Signature=expired");
    await shows(page, "/open/a.gif?Signature=good");
    // A kept refusal would have answered the second load, and only the first address would be
    // listed.
    expect(asked).toEqual(["/open/a.gif?Signature=expired", "/open/a.gif?Signature=good"]);
    const kept = await page.evaluate(async () => {
      const pictures = await caches.open("appImageCacheKey");
      return (await pictures.keys()).map(({ url }) => url);
    });
    // The key has no query, which is why a new signature finds the same picture.
    expect(kept).toEqual([`${root}/open/a.gif`]);
  });
});
