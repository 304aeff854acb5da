/*
 * Follows drafts through one browser context: the test signs in, writes into three places, closes
 * each page at once and reads the words back in a fresh one. `places` drives these rounds with a
 * chat, a post asked from the API and the image form, which also gets a picture. Then the chat's
 * draft is sent, and signing out must delete the other two. The steps build on each other, so
 * their order matters.
 */
import { expect, type Page, test } from "@playwright/test";
import { button, compose, inReach, newPhone, openApp, signInBySms } from "./person";

const CHAT = { path: "/chat/10000000-0000-4000-8000-000000000003", name: "消息" };
const FORM = { path: "/create/image-gen", name: "风格描述" };

const field = (page: Page, { name }: typeof CHAT) =>
  inReach(page.getByRole("textbox", { name, exact: true }));

async function somePost(page: Page) {
  const data = { content_type_list: ["IMAGE_SET"], page: 1, size: 1 };
  const reply = await page.request.post("/api/v1/newPost/tag/post/list", { data });
  const [post] = (await reply.json()).data.items;
  return { path: `/post/${post.post_id}`, name: "评论" };
}

async function choosePicture(page: Page, buffer: Buffer): Promise<void> {
  await button(page, /^添加参考图片/).click();
  await button(page, "同意").click();
  // Listens before the tap that opens the chooser, since an event that comes before the listener
  // is missed.
  const chooser = page.waitForEvent("filechooser");
  await button(page, "从相册选择").click();
  await (await chooser).setFiles({ name: "me.png", mimeType: "image/png", buffer });
  await expect(page.getByLabel("上传中")).toBeVisible();
}

test("words and pictures outlive a closed app, until they are sent or their writer signs out", async ({
  page: first,
  context,
}) => {
  test.slow();
  const phone = newPhone();
  await openApp(first);
  await first.goto("/login");
  await signInBySms(first, phone);
  const places = [CHAT, await somePost(first), FORM];

  for (const place of places) {
    // A `PUT` is neither answered nor passed on by the route below, so the upload hangs instead of
    // failing until the page closes.
    const page = await context.newPage();
    // Lets no upload get through.
    await page.route("**", (route) => route.request().method() !== "PUT" && route.fallback());
    await page.goto(place.path);
    if (place === FORM) await choosePicture(page, await first.screenshot());
    await field(page, place).click();
    await compose(page, `写在${place.name}里`);
    await page.close();
  }

  const [page, tab] = [await context.newPage(), await context.newPage()];
  for (const place of places) {
    await page.goto(place.path);
    await expect(field(page, place)).toHaveValue(`写在${place.name}里`);
  }
  // The page still shows the form, the last of `places`, so its picture can be checked here.
  await expect(button(page, "删除参考1")).toBeVisible();

  await Promise.all([page.goto(CHAT.path), tab.goto(CHAT.path)]);
  // Without this, the empty field expected after sending could simply be one whose draft hasn't
  // loaded yet.
  await expect(field(page, CHAT)).not.toHaveValue("");
  await button(tab, "发送").click();
  await expect(field(page, CHAT)).toHaveValue("");
  await expect(tab.getByLabel("发送中")).toHaveCount(0);

  await tab.close();
  await page.goto("/setting");
  await button(page, "退出登录").click();
  // Three drafts less the one sent from the chat leave 2.
  await expect(page.getByText("还有 2 处写到一半的内容没有发出，退出后会被删除。")).toBeVisible();
  await button(page, "确定退出").click();
  await expect(page).not.toHaveURL(/setting/);
  await page.goto("/login");
  await signInBySms(page, phone);
  for (const place of places) {
    await page.goto(place.path);
    await expect(field(page, place)).toHaveValue("");
  }
});
