/*
 * Plays a customer who orders pictures, videos and photos on the create pages, and checks what is
 * charged, what is kept and where each view leads. The browser talks to a real server, and single
 * calls are bent with page.route: loseAnswer drops an answer, changeTemplates rewrites the
 * template list, and other handlers fake or delay a reply. A route or a waiter has to be set up
 * before the step that triggers its request, otherwise the call slips past it. The tests share the
 * two helpers for templates and file choosers but no state, since each opens the app on a page of
 * its own.
 */
import { expect, type Page, type Route, test } from "@playwright/test";
import { button, inReach, openAsAuthor, openWithPoints, pay, settle } from "./person";

const SILENCE = Buffer.from(
  "UklGRiQAAABXQVZFZm10IBAAAAABAAEAQB8AAIA+AAACABAAZGF0YQAAAAA=",
  "base64",
);
/**
 * An in-memory upload, so no sound file has to lie on disk. The talking-video test looks for this
 * name on the page once the file is chosen.
 */
const VOICE = { name: "voice.wav", mimeType: "audio/wav", buffer: SILENCE };

/**
 * The fetch carries the order to the server, which handles it in full; the abort then makes the
 * page see a broken connection. Aborting alone would leave the server without any order, and a
 * repeated payment could not show up as a double charge.
 */
async function loseAnswer(route: Route): Promise<void> {
  await route.fetch();
  await route.abort();
}

test("a picture is paid for once though the answer was lost, survives a reload, is made again and gets published", async ({
  page,
}) => {
  await openWithPoints(page);
  await page.goto("/create/image-gen");
  await page.getByLabel("风格描述").fill("月光下的海");
  const generate = button(page, /^生成，需要\d+积分$/);
  await expect(generate).toBeVisible();

  // Only the first order loses its answer. With times set to 1 the handler is gone afterwards, so
  // the next payment reaches the server and its reply reaches the page.
  await page.route("**/api/v1/aimodel/image", loseAnswer, { times: 1 });
  await pay(generate);
  await expect(page.getByText("未能确认是否已提交")).toBeVisible();
  // The reload wipes the page's memory, so both the words and the knowledge that this is a repeat
  // of the same order must survive outside it.
  await page.reload();
  await expect(page.getByLabel("风格描述")).toHaveValue("月光下的海");
  await pay(generate);
  await expect(page.getByText("AI正在生成图片...")).toBeVisible();

  await page.reload();
  await expect(page.getByRole("button", { name: "查看大图 第1张" })).toBeVisible({
    timeout: 20_000,
  });
  // From here a second picture is wanted on purpose. Unlike the repeat after the lost answer, this
  // payment must count as a new order.
  await button(page, "重新生成").click();
  await pay(generate);
  await expect(page.getByText("AI正在生成图片...")).toBeVisible();
  await settle(page);
  await expect(page.getByRole("button", { name: "查看大图 第1张" })).toBeVisible({
    timeout: 20_000,
  });
  await button(page, "立即发布").click();
  await expect(page.getByPlaceholder("请输入帖子标题...")).toHaveValue("AI生成作品分享");
  await settle(page);
  // The same label as on the result, but this button now belongs to the post form that the first
  // tap opened with a ready-made title.
  await button(page, "立即发布").click();
  // The result, with its button to publish, must not come back.
  await expect(page).toHaveURL("/home");
  await settle(page);
  await expect(page.locator("[data-covered]")).toHaveCount(1);

  await page.goto("/my/assets");
  // Three payments were tapped, yet two pictures exist: the lost order and its repeat share one,
  // and making it again added the other.
  await expect(page.getByRole("button", { name: "月光下的海" })).toHaveCount(2);
});

test("changing the text after a lost answer charges once, and tells where the picture is", async ({
  page,
}) => {
  await openWithPoints(page);
  await page.goto("/create/image-gen");
  await page.getByLabel("风格描述").fill("月光下的海");
  await page.route("**/api/v1/aimodel/image", loseAnswer, { times: 1 });
  await pay(button(page, "生成，需要4积分"));
  await expect(page.getByText("未能确认是否已提交")).toBeVisible();

  // The text now differs from the lost order, so the page can't treat this tap as a plain repeat.
  // It has to say where the first picture is to be found.
  await page.getByLabel("风格描述").fill("月光下的海边");
  await pay(button(page, "生成，需要4积分"));
  await expect(page.getByText("作品会在“我的资产”里")).toBeVisible();
  await page.goto("/recharge/center");
  // One charge of 4 leaves 96. Had the second tap been charged as well, 92 would stand here.
  await expect(page.getByRole("main").locator("section strong").first()).toHaveText("96");
});

test("the input of a failed run is there at the next visit, and is sent as a new request", async ({
  page,
}) => {
  await openAsAuthor(page);
  const json = { data: { task_status: "2", error_msg: "生成失败", asset_id_list: [] } };
  // Every status call is answered with a failure for the whole test, so both runs in the loop
  // below fail without waiting for a real video.
  await page.route("**/aimodel/status*", (route) => route.fulfill({ json }));
  const orders: string[] = [];
  page.on("request", (request) => {
    // Notes the address of the first frame in each video order, to tell the two orders apart at
    // the end.
    if (request.url().endsWith("/aimodel/video"))
      orders.push(request.postDataJSON().image_url.first_frame);
  });

  await page.goto("/create/video-gen");
  // A screenshot of the page serves as a valid PNG, which saves a picture file on disk.
  const buffer = await page.screenshot();
  await choose(page, /添加首帧图/, { name: "sea.png", mimeType: "image/png", buffer });
  await page.getByLabel("创意描述").fill("月光下的海");
  // Nothing is filled in again for the second round: it pays with the picture and words the page
  // brought back after the failure. Each round waits until no upload is running before it pays.
  for (const _ of ["the first time", "after it has failed"]) {
    await expect(button(page, "删除首帧")).toBeVisible();
    await expect(page.getByLabel("上传中")).toHaveCount(0);
    await pay(button(page, /^生成，需要/));
    await expect(page.getByText("AI正在生成视频...")).toBeVisible();
    await page.goto("/create/video-gen");
    await expect(page.getByLabel("创意描述")).toHaveValue("月光下的海");
  }
  // Two different frame addresses are needed. An order repeated with the old address, or an order
  // not sent at all, would leave the set with one entry.
  expect(new Set(orders).size).toBe(2);
});

/**
 * Lets the real server answer, passes its items through the callback and replies with the outcome.
 * The other fields of the answer are dropped and total_count is 1 whatever the callback returns.
 * The callback may return nested lists, which one test uses to form groups. Call it before opening
 * the page that loads the templates.
 */
function changeTemplates(page: Page, change: (items: object[]) => unknown[]) {
  return page.route("**/newPost/template/list", async (route) => {
    const { data } = await (await route.fetch()).json();
    await route.fulfill({ json: { data: { items: change(data.items), total_count: 1 } } });
  });
}

async function choose(
  page: Page,
  name: RegExp,
  file: { name: string; mimeType: string; buffer: Buffer },
) {
  // Not awaited here on purpose: the listener must exist before the click, or the event could fire
  // unheard and the test would hang.
  const chooser = page.waitForEvent("filechooser");
  await button(page, name).click();
  await (await chooser).setFiles(file);
}

test("a photo's result leads back to the photo and the words, also after a reload", async ({
  page,
}) => {
  await openAsAuthor(page);
  await page.goto("/ai-photo");
  await button(page, "立即生成").click();
  await button(page, "已经了解，开始选图").click();
  await button(page, /^必选：请上传参考图片/).click();
  await button(page, "同意").click();
  const chooser = page.waitForEvent("filechooser");
  await button(page, "从相册选择").click();
  await (await chooser).setFiles("server/media/covers/cups-1.webp");
  const words = inReach(page.getByPlaceholder(/^必填：请描述您想要的图片效果/));
  await words.fill("在窗边读书");

  // Two ways back to the form. The first goes straight from the result; the second reloads before
  // it, so photo and words can't come from memory. The second round also starts with what the
  // first one restored, as nothing is entered again.
  for (const way of ["重新编辑", "重新生成"]) {
    await button(page, "开始生成").click();
    await expect(page.getByText("AI正在生成图片...")).toBeVisible();
    await settle(page);
    if (way === "重新生成") await page.reload();
    await button(page, way).click();
    await expect(words).toHaveValue("在窗边读书");
    await expect(button(page, /^查看大图 必选/)).toBeVisible();
  }
});

test("a talking video is remade with the user's own voice", async ({ page }) => {
  await openWithPoints(page);
  const ai_prompt_summary = { model: "huisheng-lipsync", prompt: "说早安" };
  // Reduces the list to one template, turned into a video with a prompt of its own. The order
  // further down must carry that same prompt, though the test never types it.
  await changeTemplates(page, ([first]) => [
    { ...first, content_type: "VIDEO", ai_prompt_summary },
  ]);
  await page.goto("/template-center");
  await button(page, "做同款").first().click();

  const buffer = await page.screenshot();
  await choose(page, /添加首帧图/, { name: "face.png", mimeType: "image/png", buffer });
  await choose(page, /^上传音频/, VOICE);
  await expect(page.getByText("voice.wav")).toBeVisible();
  await expect(page.getByLabel("上传中")).toHaveCount(0);
  // The wait starts before the payment so that the order can't pass unnoticed. The comparison
  // below ignores fields it doesn't list.
  const order = page.waitForRequest("**/api/v1/aimodel/video");
  await pay(button(page, /^生成，需要/));
  expect((await order).postDataJSON()).toMatchObject({
    prompt: "说早安",
    ratio: "16:9",
    audio_url: expect.stringMatching(/\.wav$/),
  });
  await expect(page.getByText("视频生成结果")).toBeVisible();
});

test("a template without a title is named, shows its author, can be remade, and says when it is gone", async ({
  page,
}) => {
  await openAsAuthor(page);
  // Title and user_info are emptied, which leaves the author field as the place the name on the
  // card can come from.
  const changes = { title: "", user_info: {}, author: "晚晴", is_action: 0 };
  await changeTemplates(page, (items) =>
    items
      .filter((item) => "content_type" in item && item.content_type === "IMAGE_SET")
      .map((item) => ({ ...item, ...changes })),
  );
  await page.goto("/template-center");
  const card = page.getByRole("article").first();
  await expect(card).toContainText("晚晴");
  await button(page, "拍同款模板").first().click();
  await expect(page.getByText("图片详情")).toBeVisible();
  await button(page, "做同款").click();
  await expect(button(page, /^生成，需要/)).toBeVisible();
  await settle(page);
  // Two steps back: from the form to the picture's details, then from there to the list of
  // templates.
  await page.goBack();
  await settle(page);
  await page.goBack();

  // Set only now, so the first template could still be opened with its real post. From here each
  // post is reported as gone, and nth(1) takes a card that has not been opened yet.
  await page.route("**/newPost/info", (route) => route.fulfill({ json: { data: null } }));
  await button(page, "拍同款模板").nth(1).click();
  await expect(page.getByText("帖子不存在或已删除")).toBeVisible();
  await expect(page.getByRole("heading", { name: "模板中心" })).toBeVisible();
});

test("the words stay in their place when the models arrive", async ({ page }) => {
  await openAsAuthor(page);
  for (const path of ["/create/video-gen", "/create/image-gen"]) {
    // A promise runs its executor at once, so release is assigned before anything can call it; the
    // exclamation mark tells the type checker so.
    let release!: () => void;
    const released = new Promise<void>((resolve) => (release = resolve));
    // Holds back the models' answer until the text box has been measured. In the second round two
    // handlers match, but the newest runs first and continues the request itself, so the old one
    // is not asked.
    await page.route(/\/config\/limit/, async (route) => {
      await released;
      await route.continue();
    });
    await page.goto(path);
    await settle(page);
    const words = page.getByRole("textbox", { name: /描述$/ });
    const place = await words.boundingBox();
    release();
    await expect(button(page, /^生成，需要/)).toBeVisible();
    // Position and size are both compared, so a box that merely grows when the models arrive fails
    // as well.
    expect(await words.boundingBox()).toEqual(place);
  }
});

test("a voice is removed from the text box again", async ({ page }) => {
  await openAsAuthor(page);
  await page.goto("/create/video-gen");
  await page.getByRole("button", { name: /^流光/ }).click();
  await page.getByText("回声").click();
  await choose(page, /^上传音频/, VOICE);
  await button(page, "移除音频").click();
  await expect(page.getByRole("button", { name: /^上传音频/ })).toBeVisible();
});

test("the create page keeps the server's groups, and counts a card once however often it shows", async ({
  page,
}) => {
  await openAsAuthor(page);
  const seen: string[] = [];
  // Collects the template ids out of each tracking call and keeps repeats, since a repeat is
  // exactly what the end of the test looks for.
  page.on("request", (request) => {
    const events = request.url().endsWith("/event/track") ? request.postData()! : "";
    seen.push(...(events.match(/template-\d+/g) ?? []));
  });
  // Three groups of one template each. The last has an empty title, so its heading 热门合拍 can't have
  // come from that title.
  await changeTemplates(page, ([one, two, three]) => [[one], [two], [{ ...three, title: "" }]]);
  await page.goto("/create/video");
  await expect(page.getByRole("heading", { level: 2 })).toHaveText([
    "财源广进",
    "恭喜发财",
    "热门合拍",
  ]);
  // At least two cards must have been counted before the page is left; otherwise coming back would
  // not show a counted card again.
  await expect.poll(() => seen.length).toBeGreaterThan(1);

  await button(page, "创作帮助").click();
  await expect(page.getByRole("heading", { name: "帮助中心" })).toBeVisible();
  await settle(page);
  await page.goBack();
  await page.getByRole("listitem").last().scrollIntoViewIfNeeded();
  await expect.poll(() => new Set(seen).size).toBe(3);
  // Three distinct ids among three entries means no repeats. A card counted again on return would
  // give four entries, while the set would still hold three.
  expect(seen).toHaveLength(3);
});
