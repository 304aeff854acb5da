/*
 * Writes articles in the real editor and checks what reaches the server: text, pictures, drafts
 * and retries. Each test opens the app as a newcomer, fills in the article on /create/article, and
 * often holds back, fails or records requests through routes to bring about a bad moment. Routes
 * and waits for an event are set up before the step that triggers them, or that event could be
 * missed. Where the published text is compared, a picture's address is first replaced by "#",
 * since it differs from run to run.
 */
import { readFileSync } from "node:fs";
import { expect, test } from "@playwright/test";
import { button, compose, failOnce, openAsNewcomer, reloadWithoutRoutes, settle } from "./person";

const PICTURE = "server/media/pictures/tulips.webp";

test("an article is written over a reload, published once, and read by others", async ({
  page,
}) => {
  await openAsNewcomer(page);
  await page.goto("/create/article");
  const title = page.getByPlaceholder("请输入帖子标题");
  const body = page.getByRole("textbox", { name: "帖子内容" });
  await title.fill("窗台上的郁金香");
  await body.click();

  await compose(page, "chun");
  await page.keyboard.insertText("春天来了。");
  await page.keyboard.press("Enter");
  // Starts to listen before the clicks that open the chooser, and is awaited only once the files
  // are to be set.
  const chooser = page.waitForEvent("filechooser");
  await button(page, "插入图片").click();
  await page.getByRole("button", { name: "从相册中发表" }).click();
  // Holds the upload back, so that the page is reloaded in the middle of it.
  let isSending = false;
  await page.route("**/*", (route) => {
    // Other requests go on to the next handler. A PUT is neither answered nor passed on, so it
    // stays pending until the reload.
    if (route.request().method() !== "PUT") return route.fallback();
    isSending = true;
  });
  await (await chooser).setFiles(PICTURE);
  await expect.poll(() => isSending).toBe(true);
  // The draft first names the chosen file, which a reload loses, and then the stored copy.
  const stored = async () => JSON.stringify(await page.context().storageState({ indexedDB: true }));
  // The storage state includes IndexedDB, where the draft is looked for as plain text.
  await expect.poll(stored).toContain("/documents/drafts/");
  await reloadWithoutRoutes(page);
  await expect(body.getByRole("button", { name: "移除图片" })).toBeVisible();
  await settle(page);
  await body.press("ControlOrMeta+End");
  await page.keyboard.insertText("它开了。");
  await page.keyboard.press("Home");
  await page.keyboard.press("Backspace");
  // The two lines have 5 and 4 characters, so a count of 10 leaves one for what lies between them.
  // Backspace at the start of the lower line mustn't have eaten any text.
  await expect(page.getByText("10/20000")).toBeVisible();
  await page.keyboard.press("ControlOrMeta+A");
  // The composed word replaces the whole article, so the count falls to 1. A single undo then has
  // to bring back all 10, not just a step of the composition.
  await compose(page, "hua");
  await page.keyboard.insertText("花");
  await expect(page.getByText("1/20000")).toBeVisible();
  await page.keyboard.press("ControlOrMeta+z");
  await expect(page.getByText("10/20000")).toBeVisible();

  // Selects only the end of the line above the picture, so that the picture stays.
  for (const key of ["ControlOrMeta+Home", "End", "Shift+ArrowRight"]) await body.press(key);
  await compose(page, "hua");
  await page.keyboard.insertText("花");
  // The selection holds no character of the text, so 花 only adds one: 10 becomes 11.
  await expect(page.getByText("11/20000")).toBeVisible();
  await page.keyboard.press("ControlOrMeta+z");
  await expect(page.getByText("10/20000")).toBeVisible();

  // The app needs a moment to store the text.
  await page.waitForTimeout(1000);
  await page.reload();
  await expect(title).toHaveValue("窗台上的郁金香");
  await expect(body).toContainText("它开了。");

  const keys: (string | undefined)[] = [];
  page.on("request", (request) => {
    if (request.url().endsWith("/newPost/create")) keys.push(request.headers()["idempotency-key"]);
  });
  await failOnce(page, "/api/v1/newPost/create", 503);
  // Only a successful reply counts, so the 503 doesn't end this wait.
  const created = page.waitForResponse((reply) => reply.url().endsWith("/create") && reply.ok());
  await button(page, "立即发布").click();
  const { data } = await (await created).json();
  await expect(page).not.toHaveURL(/article/);
  // Exactly two requests went out, the failed one and its repetition. They share one key, by which
  // a server can tell that both mean the same article.
  expect(keys).toEqual([keys[0], keys[0]]);

  await page.goto(`/post/${data.post_id}`);
  const post = page.getByRole("main").last();
  await expect(post.getByText("春天来了。")).toBeVisible();
  await expect(post.getByText("它开了。")).toBeVisible();
  // The picture has to appear as a picture, not as its address among the words.
  await expect(post.getByText("/media/")).toHaveCount(0);
});

test("a picture that is still uploading stays in its place, and a word that is still underlined is published", async ({
  page,
}) => {
  await openAsNewcomer(page);
  await page.goto("/create/article");
  const title = page.getByPlaceholder("请输入帖子标题");
  const body = page.getByRole("textbox", { name: "帖子内容" });
  // Each upload waits here for its function to be called, so the test decides when it may go on.
  const held: (() => void)[] = [];
  // A set, so that a repeated request with the same text counts once.
  const sent = new Set<string>();
  await page.route("**/*", async (route) => {
    const request = route.request();
    if (request.method() === "PUT") await new Promise<void>((go) => held.push(go));
    if (request.url().endsWith("/newPost/create")) sent.add(request.postDataJSON().description);
    await route.fallback();
  });

  await body.click();
  await compose(page, "出门");
  const chooser = page.waitForEvent("filechooser");
  await button(page, "插入图片").click();
  await page.getByRole("button", { name: "从相册中发表" }).click();
  await (await chooser).setFiles(PICTURE);
  await expect(body.getByText("上传中")).toBeVisible();
  await settle(page);
  await page.keyboard.insertText("看花");
  // Text typed above the picture moves its place while the upload is still on the way. The
  // finished picture must land in the moved place, not in the old one.
  await body.press("ControlOrMeta+Home");
  await page.keyboard.insertText("早上");
  await title.click();
  // The request has to be held before the release below. If it came later, nothing would let it
  // go, and the upload would hang.
  await expect.poll(() => held.length).toBe(1);
  for (const go of held.splice(0)) go();
  await expect(body.getByText("上传中")).toBeHidden();
  // The title has one line: a line break in inserted text is dropped, and Enter neither adds one
  // nor replaces the selected title.
  await page.keyboard.insertText("春\r\n日");
  await title.press("ControlOrMeta+A");
  await title.press("Enter");
  await expect(title).toHaveValue("春日");

  // A tap on the picture moves the caret to the line below, since there is no place for text beside it.
  await body.locator("img").click();
  // No text is inserted after this, so the word is still being composed when the publish button is
  // pressed.
  await compose(page, "回家");
  await button(page, "立即发布").click();
  const read = () => [...sent].map((text) => text.replace(/http\S+/, "#"));
  // 早上 was put before 出门 during the upload, and 回家 before 看花 by the tap on the picture. The single
  // entry also shows that no request with another text was sent.
  await expect.poll(read).toEqual(["早上出门\n#\n\n回家看花"]);
});

test("pasted pictures are published like chosen ones, and stay when the text beside them is deleted", async ({
  page,
}) => {
  // A phone's clock may be fast, which mustn't change what an undo brings back.
  await page.addInitScript(() => {
    const { now } = Date;
    // One hour ahead, in place before the page's own scripts run. Other clocks, such as
    // performance.now, stay as they are, so code that compares the two would go wrong here.
    Date.now = () => now() + 3_600_000;
  });
  await openAsNewcomer(page);
  await page.goto("/create/article");
  await page.getByPlaceholder("请输入帖子标题").fill("早市");
  const body = page.getByRole("textbox", { name: "帖子内容" });
  // The picture comes inside the pasted HTML itself, so it has to be uploaded before the article
  // can name it by an http address.
  const picture = `data:image/webp;base64,${readFileSync(PICTURE, "base64")}`;
  const html = `<p>早上</p><img src="${picture}"><p>看<b>花</b></p>`;
  await body.evaluate((editor, pasted) => {
    const clipboardData = new DataTransfer();
    clipboardData.setData("text/html", pasted);
    const paste = { clipboardData, bubbles: true, cancelable: true };
    // A browser inserts nothing by itself for an event made by a script, so whatever appears comes
    // from the editor's own handler. The event must be cancelable for the handler to be able to
    // prevent the default.
    editor.dispatchEvent(new ClipboardEvent("paste", paste));
  }, html);
  // Shows that the caret is behind the pasted content, so typing can go on there.
  await page.keyboard.insertText("去");

  async function deleteCaption(): Promise<void> {
    // A mouse selection of the caption may end slightly above it.
    const caption = (await body.getByText("看花").boundingBox())!;
    // Drags backwards, from the right of the short line to its start, and ends 3 pixels above its
    // box.
    await page.mouse.move(caption.x + 100, caption.y + 14);
    await page.mouse.down();
    await page.mouse.move(caption.x + 1, caption.y - 3, { steps: 5 });
    await page.mouse.up();
    await expect.poll(() => page.evaluate(() => String(getSelection()))).toContain("看花");
    await page.keyboard.press("Backspace");
    await expect(body).not.toContainText("看花");
  }
  await deleteCaption();
  await page.keyboard.press("ControlOrMeta+z");
  // Works only if the undo has brought the caption back, since the function first looks for its
  // text.
  await deleteCaption();
  await page.keyboard.insertText("买菜");

  const sending = page.waitForRequest("**/api/v1/newPost/create");
  await button(page, "立即发布").click();
  const { description } = (await sending).postDataJSON();
  // The picture and the line above are still there after two deletions, and 买菜 stands where the
  // caption was.
  expect(description.replace(/http\S+/, "#")).toBe("早上\n#\n\n买菜");
});

test("a copied picture can be pasted into another article, and loads once the network allows", async ({
  page,
}) => {
  await openAsNewcomer(page);
  await page.goto("/create/article");
  const body = page.getByRole("textbox", { name: "帖子内容" });
  const chooser = page.waitForEvent("filechooser");
  await button(page, "插入图片").click();
  await page.getByRole("button", { name: "从相册中发表" }).click();
  // Waits for the upload itself, so that the copied picture has a stored address and not just a
  // local file.
  const uploaded = page.waitForResponse((reply) => reply.request().method() === "PUT");
  await (await chooser).setFiles(PICTURE);
  await uploaded;
  await expect(body.getByText("上传中")).toBeHidden();
  await settle(page);
  for (const key of ["A", "C"]) await body.press(`ControlOrMeta+${key}`);
  await button(page, "返回").click();
  // Drops the draft, so that the next article starts empty and its picture can only come from the
  // clipboard.
  await button(page, "不保存").click();
  await settle(page);

  await page.goto("/create/article");
  await page.route("**/media/storage/**", (route) => route.abort());
  await body.press("ControlOrMeta+V");
  await expect(body.getByText("图片加载失败")).toBeVisible();
  // Nothing is clicked after this: the editor has to try again by itself until the picture loads.
  await page.unrouteAll();
  await expect(body.locator("img")).toBeVisible();
});

test("an article that arrived as the app was closed isn't published twice, unless it was deleted since", async ({
  page,
}) => {
  await openAsNewcomer(page);
  await page.goto("/create/article");
  await page.getByPlaceholder("请输入帖子标题").fill("关掉的窗");
  await page.getByRole("textbox", { name: "帖子内容" }).click();
  await page.keyboard.insertText("雨停了。");
  await expect(page.getByText("4/20000")).toBeVisible();

  const CREATE = "**/api/v1/newPost/create";
  const arrived = new Promise<{ post_id: string; authorization: string }>((resolve) => {
    // The server gets the request and creates the article, but its reply is kept from the page,
    // which is then closed without knowing that it succeeded.
    void page.route(CREATE, async (route) => {
      const { data } = await (await route.fetch()).json();
      const { authorization = "" } = await route.request().allHeaders();
      resolve({ ...data, authorization });
    });
  });
  await button(page, "立即发布").click();
  const { post_id, authorization } = await arrived;
  // A page in the same context shares its storage, so it finds the draft that the closed page
  // leaves behind.
  const app = await page.context().newPage();
  await page.close();

  const openDraft = async () => {
    await app.goto("/my/publish");
    await button(app, "草稿箱").click();
    await button(app, "关掉的窗").click();
    await expect(app.getByPlaceholder("请输入帖子标题")).toHaveValue("关掉的窗");
    await settle(app);
  };
  const headers = { authorization };
  // Asks the server directly whether the article exists, in the name of the user who wrote it.
  const ask = () => app.request.post("/api/v1/newPost/info", { headers, data: { post_id } });
  await openDraft();
  // Refuses the second attempt before it reaches the server.
  await app.route(CREATE, (route) => route.fulfill({ status: 400, json: { message: "稍后再来" } }));
  await button(app, "立即发布").click();
  await expect(app.getByText("发布失败：稍后再来")).toBeVisible();
  await app.unroute(CREATE);
  await button(app, "返回").click();
  await button(app, "不保存").click();
  await settle(app);
  // Neither the refused attempt nor the discarded changes may take away the article that had
  // already arrived.
  expect((await ask()).status()).toBe(200);

  await app.request.post("/api/v1/newPost/remove", { headers, data: { post_id_list: [post_id] } });
  await openDraft();
  const replies: string[] = [];
  app.on("response", async (reply) => {
    if (reply.url().endsWith("/newPost/create")) replies.push((await reply.json()).data.post_id);
  });
  await button(app, "立即发布").click();
  await expect(app.getByText("发布成功")).toBeVisible();
  // The first reply still names the deleted article, so it can't count as a success. The app has
  // to ask once more, and then gets an article with a new ID.
  expect(replies).toEqual([post_id, expect.not.stringContaining(post_id)]);
});
