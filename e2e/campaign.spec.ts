/*
 * Opens campaign pages in the app's web view and checks titles, links, messages and the way back.
 * openWebPage shows an address in the frame, and leaveCampaign goes on from a campaign to a
 * foreign host, whose page foreignPage then finds. The browser keeps one history for the app and
 * its frames, so the tests count how many presses of 返回 lead from a place inside the frame to the
 * app's own pages. Foreign pages are made up by routes, so no such host needs to exist.
 */
import { expect, type Frame, type FrameLocator, type Page, test } from "@playwright/test";
import { button, openApp, settle } from "./person";

const FOREIGN = "http://elsewhere.test";

/**
 * The campaigns are served 1000 ports above the app: a base address that ends in 3000 gives one
 * that ends in 4000. An address without a port at its end stays as it is.
 */
const campaigns = (baseURL = "") => baseURL.replace(/\d+$/, (port) => String(Number(port) + 1000));
/**
 * Takes the last heading, since more than one page can be in the document at a time.
 */
const title = (page: Page) => page.getByRole("heading", { level: 1 }).last();

async function openWebPage(page: Page, url: string): Promise<FrameLocator> {
  // The address is encoded because its own "?", "&" or "#" would otherwise cut the parameter
  // short.
  await page.goto(`/activity-webview?url=${encodeURIComponent(url)}`);
  await settle(page);
  return page.frameLocator("iframe");
}

/**
 * Opens a campaign and lets a script inside it move the frame to the foreign host, as the campaign
 * itself could. It returns only when the app shows the host's name as the title, so callers can
 * rely on the app having noticed the change.
 */
async function leaveCampaign(page: Page, baseURL: string | undefined, path: string) {
  const campaign = await openWebPage(page, `${campaigns(baseURL)}/activity/spring-drama-week/`);
  await expect(campaign.getByRole("heading", { level: 1 })).toBeVisible();
  await campaign.locator("body").evaluate((_, url) => location.assign(url), FOREIGN + path);
  await expect(title(page)).toHaveText("elsewhere.test");
  await settle(page);
}

/** The frame of a foreign page, which is inside an `object` element, where locators can't look. */
async function foreignPage(page: Page, path: string): Promise<Frame> {
  await expect.poll(() => page.frame({ url: FOREIGN + path })).not.toBeNull();
  // The poll above has seen the frame but doesn't return it, so it is looked up again.
  return page.frame({ url: FOREIGN + path })!;
}

test("follows a campaign's links into the app, to its other pages, and back", async ({
  page,
  baseURL,
}) => {
  await openApp(page);
  const campaign = await openWebPage(page, `${campaigns(baseURL)}/activity/spring-drama-week/`);

  await campaign.getByRole("button", { name: "春日抽奖" }).click();
  await expect(page).toHaveURL("/lottery");
  await settle(page);
  await button(page, "返回").last().click();
  await settle(page);

  await campaign.getByRole("button", { name: "叫上朋友" }).click();
  await expect(page.getByRole("dialog", { name: "分享" })).toContainText("春日短剧周");
  await button(page, "取消").click();
  await settle(page);

  await campaign.getByRole("link", { name: "活动规则" }).click();
  await expect(title(page)).toHaveText("活动规则");
  await button(page, "返回").click();
  await expect(title(page)).toHaveText("活动");
  await campaign.getByRole("link", { name: "活动规则" }).click();
  await expect(title(page)).toHaveText("活动规则");

  // The browser's history also has the steps inside the frame, which leaving the page must skip.
  await page.evaluate(() => history.back());
  await expect(title(page)).toHaveText("活动");
  await button(page, "返回").click();
  // One press is enough, although the frame has been to the rules and back twice.
  await expect(page).toHaveURL("/");
});

test("returns to a campaign's first page each time, in a browser that can't report a way back", async ({
  page,
  baseURL,
}) => {
  // Hides the Navigation API before the app starts, so the app can't learn from it whether the
  // frame has a way back.
  await page.addInitScript(() => Object.defineProperty(window, "navigation", { value: undefined }));
  await openApp(page);
  const campaign = await openWebPage(page, `${campaigns(baseURL)}/activity/spring-drama-week/`);
  // The second round shows that coming back leaves the campaign in a state from which the same
  // trip works again.
  for (let time = 0; time < 2; time++) {
    await campaign.getByRole("link", { name: "活动规则" }).click();
    await expect(title(page)).toHaveText("活动规则");
    await button(page, "返回").click();
    await expect(title(page)).toHaveText("活动");
  }
  await expect(campaign.getByRole("link", { name: "活动规则" })).toBeVisible();
  await button(page, "返回").click();
  await expect(page).toHaveURL("/");
});

test("closes a campaign whose first page leads on by itself", async ({ page, baseURL }) => {
  const url = `${campaigns(baseURL)}/activity/forward`;
  // The page changes its own address as soon as it loads and reports that it has no way back. The
  // report is sent by hand, in the form in which the app gets its messages.
  const body = `<script>
    history.replaceState(null, "", "#/hall");
    const params = { url: location.href, canGoBack: false };
    parent.postMessage(JSON.stringify({ method: "bridge.urlChange", params }), "*");
  </script><p>hall</p>`;
  await page.route(url, (route) => route.fulfill({ contentType: "text/html", body }));
  await openApp(page);
  const hall = (await openWebPage(page, url)).getByText("hall");
  // After the first press the page is there again and has led on as before. The second press has
  // to close it, or 返回 would go round in a circle.
  for (let time = 0; time < 2; time++) {
    await expect(hall).toBeVisible();
    await button(page, "返回").click();
  }
  await expect(page).toHaveURL("/");
});

/**
 * These functions run inside the campaign's frame. Playwright sends them there as source text, so
 * they can't use variables of this file.
 */
const OWN_MOVES = {
  "changes its title": () => void (document.title = "大厅"),
  "leads on": () => location.assign("rules.html"),
};
for (const [deed, move] of Object.entries(OWN_MOVES))
  test(`closes a campaign that ${deed} by itself once it has loaded`, async ({ page, baseURL }) => {
    await openApp(page);
    const campaign = await openWebPage(page, `${campaigns(baseURL)}/activity/spring-drama-week/`);
    // The first press brings back the campaign's first page, where the move is made again. The
    // second press has to leave, even though the frame has moved on once more.
    for (let time = 0; time < 2; time++) {
      await expect(title(page)).toHaveText("活动");
      // The campaign's script fills in the topic after it has connected the page to the app.
      await expect(campaign.locator("#topic")).not.toBeEmpty();
      await campaign.locator("body").evaluate(move);
      await expect(title(page)).not.toHaveText("活动");
      await button(page, "返回").click();
    }
    await expect(page).toHaveURL("/");
  });

test("takes one step back to leave a campaign that was reloaded further inside", async ({
  page,
  baseURL,
}) => {
  await openApp(page);
  const campaign = await openWebPage(page, `${campaigns(baseURL)}/activity/spring-drama-week/`);
  await campaign.getByRole("link", { name: "活动规则" }).click();
  await expect(title(page)).toHaveText("活动规则");
  await page.reload();
  // The reload puts the frame back on its first page, so the earlier step to the rules mustn't
  // cost a step back of its own.
  await expect(campaign.getByRole("link", { name: "活动规则" })).toBeVisible();
  await page.evaluate(() => history.back());
  await expect(page).toHaveURL("/");
});

test("shows another host's name when a campaign links there, and goes back step by step", async ({
  page,
  baseURL,
}) => {
  const hanging = "<img src='/never.png'>";
  await page.route(`${FOREIGN}/**`, (route) => {
    const { pathname } = new URL(route.request().url());
    // The picture's request is never answered, so the page's load event never comes. The app has
    // to show the page and its title without waiting for it.
    if (pathname === "/never.png") return;
    const body = `<p>${pathname}</p><a href="/two">next</a>${hanging}`;
    return route.fulfill({ contentType: "text/html", body });
  });
  await openApp(page);
  await leaveCampaign(page, baseURL, "/one");
  // The foreign host's name must survive a reload, so the app can't keep it in memory alone.
  await page.reload();
  await expect(title(page)).toHaveText("elsewhere.test");
  await (await foreignPage(page, "/one")).getByRole("link").click();
  await expect((await foreignPage(page, "/two")).getByText("/two")).toBeVisible();
  await button(page, "返回").last().click();
  await expect((await foreignPage(page, "/one")).getByText("/one")).toBeVisible();
  await page.waitForTimeout(1000);
  await button(page, "返回").last().click();
  // Two presses undo two steps: from /two to /one, and from there to the campaign.
  await expect(title(page)).toHaveText("活动");
});

test("drops the campaign's title when its frame goes to another host unannounced", async ({
  page,
  baseURL,
}) => {
  // This page has no script, so it tells the app nothing, neither a title nor that it is being
  // left.
  const own = `${campaigns(baseURL)}/activity/mute`;
  // The link has no path, and the browser asks for "/" then, so the route's address needs the
  // slash.
  const pages = { [own]: `<a href="${FOREIGN}">next</a>`, [`${FOREIGN}/`]: "<p>strange</p>" };
  for (const [url, body] of Object.entries(pages))
    await page.route(url, (route) => route.fulfill({ contentType: "text/html", body }));
  await openApp(page);
  const frame = await openWebPage(page, own);
  await frame.getByRole("link").click();
  await expect(frame.getByText("strange")).toBeVisible();
  // The app can't know the new page's name, so it falls back to a general title rather than keep
  // the campaign's.
  await expect(title(page)).toHaveText("网页");
  await button(page, "返回").last().click();
  await expect(frame.getByRole("link")).toBeVisible();
});

test("drops the campaign's title when a form leads the frame to another host", async ({
  page,
  baseURL,
}) => {
  const body = "<p>strange</p>";
  await page.route(`${FOREIGN}/`, (route) => route.fulfill({ contentType: "text/html", body }));
  await openApp(page);
  const campaign = await openWebPage(page, `${campaigns(baseURL)}/activity/spring-drama-week/`);
  await campaign.getByRole("button", { name: "叫上朋友" }).click();
  await button(page, "取消").click();
  await campaign.locator("body").evaluate((place, action) => {
    const form = Object.assign(document.createElement("form"), { method: "post", action });
    place.append(form);
    // A script's submit call fires no submit event, so the campaign's page can't announce the move
    // by listening for one.
    form.submit();
  }, FOREIGN);
  await expect(campaign.getByText("strange")).toBeVisible();
  await expect(title(page)).toHaveText("网页");
});

test("answers messages from our own web pages only", async ({ page, baseURL }) => {
  // The page writes each reply into its own text, and "-" stays if none comes. It asks both parent
  // and top, since a foreign page may have another window between itself and the app. Its attempt
  // to rename the top page fails with an error across origins, which it ignores.
  const ask = `<p id="reply">-</p><script>
    addEventListener("message", ({ data }) => (reply.textContent = JSON.stringify(data)));
    for (const app of [parent, top]) app.postMessage('{"method":"bridge.ping","id":7}', "*");
    try { top.document.title = "seized"; } catch {}
  </script>`;
  const own = `${campaigns(baseURL)}/activity/ask`;
  for (const url of [own, `${FOREIGN}/ask`])
    await page.route(url, (route) => route.fulfill({ contentType: "text/html", body: ask }));
  await openApp(page);

  await expect((await openWebPage(page, own)).locator("#reply")).toHaveText(
    '{"id":"7","ok":true,"result":{"channel":"NimboNative","platform":"android","app":"nimbo"}}',
  );
  await leaveCampaign(page, baseURL, "/ask");
  const silence = (await foreignPage(page, "/ask")).locator("#reply");
  await expect(silence).toBeVisible();
  // Gives an unwanted reply time to arrive, since the text is "-" from the start.
  await page.waitForTimeout(500);
  expect(await silence.textContent()).toBe("-");
  await expect(page).toHaveTitle("澜朵");
});

test("says so when a web page can't be shown", async ({ page, baseURL }) => {
  await openApp(page);
  await page.route(`${FOREIGN}/lost`, (route) => route.abort());
  await leaveCampaign(page, baseURL, "/lost");
  await expect(page.getByText("加载失败，请稍后重试")).toBeVisible();

  // The header forbids showing the page in a frame, though a tab of its own may show it.
  const headers = { "x-frame-options": "DENY" };
  // Routes the whole context, because the popup is another page, which a route of this page
  // wouldn't reach.
  await page
    .context()
    .route(`${FOREIGN}/shy`, (route) =>
      route.fulfill({ contentType: "text/html", headers, body: "<p>shy</p>" }),
    );
  await leaveCampaign(page, baseURL, "/shy");
  const browser = page.waitForEvent("popup");
  await button(page, "在浏览器中打开").click();
  await expect((await browser).getByText("shy")).toBeVisible();
});
