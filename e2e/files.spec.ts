/*
 * Checks what uploads contain once they leave the browser. The helpers plant a readable place in a
 * photo and a film, and `stored` performs an upload and fetches the resulting file. The first test
 * sends them through four pages and searches files, addresses and request bodies for the place;
 * the second checks format and size of what arrives.
 */
import { readFile } from "node:fs/promises";
import { expect, type Page, test } from "@playwright/test";
import { imageSize } from "image-size";
import { button, field, openAsNewcomer } from "./person";

const PLACE = "31.2304N 121.4737E";
/**
 * Four bytes with the highest first, of which only the last is filled, so the total must stay
 * below 256. `before` counts the bytes of the length field itself.
 */
const lengthOf = (bytes: Buffer, before: number) => Buffer.from([0, 0, 0, bytes.length + before]);

async function photo(page: Page) {
  const picture = await page.screenshot({ type: "jpeg" });
  // The note has 24 bytes: 6 for the Exif header and 18 for the place. With the 2 length bytes
  // that makes 26, written as 0 and 26. The segment goes behind the first two bytes, which mark
  // the start of a JPEG.
  const note = Buffer.from(`Exif\0\0${PLACE}`);
  const exif = [Buffer.from([0xff, 0xe1]), lengthOf(note, 2).subarray(2), note];
  const buffer = Buffer.concat([picture.subarray(0, 2), ...exif, picture.subarray(2)]);
  return { name: `IMG_${PLACE}.jpg`, mimeType: "image/jpeg", buffer };
}

async function film() {
  const bytes = await readFile("server/media/films/water-views.mp4");
  // An MP4 box begins with its size and its type. Here the size is 4 + 22 = 26, and the box is
  // appended behind the film.
  const note = Buffer.from(`udta${PLACE}`);
  return {
    name: "film.mp4",
    mimeType: "video/mp4",
    buffer: Buffer.concat([bytes, lengthOf(note, 4), note]),
  };
}

async function choose(page: Page, way: string, file: Awaited<ReturnType<typeof photo>>) {
  const choosing = page.waitForEvent("filechooser");
  await button(page, way).click();
  await (await choosing).setFiles(file);
}

/** Gives the stored file. Its address comes from the field `name` in the answer to `call`. */
async function stored(page: Page, call: string, name: string, act: () => Promise<void>) {
  const answer = page.waitForResponse(`**${call}`);
  await act();
  // The optional bracket lets the pattern accept a single address as well as a list, of which it
  // takes the first.
  const [, address] = RegExp(`"${name}":\\[?"([^"]+)`).exec(await (await answer).text())!;
  const get = () => page.request.get(address!);
  // The answer may name the address before the file is there, so it is asked for until it exists.
  await expect.poll(async () => (await get()).status()).toBe(200);
  return (await get()).body();
}

test("no upload of a picture or a film reveals where it was taken", async ({ page }) => {
  test.slow();
  await openAsNewcomer(page);
  const [picture, video] = [await photo(page), await film()];
  const calls: string[] = [];
  // Names and addresses count too, since the photo's file name also contains the place.
  page.on("request", (request) => calls.push(request.url() + request.postData()));
  const files: Buffer[] = [];

  await page.goto("/create_post");
  await page.getByRole("button", { name: "点击添加媒体" }).click();
  await choose(page, "选择视频", video);
  await field(page, "请输入帖子标题...").fill("水乡");
  await field(page, "请输入帖子内容...").fill("小桥流水");
  files.push(await stored(page, "/oss/sts", "file_url", () => button(page, "立即发布").click()));

  await page.goto("/create/image-gen");
  await button(page, /^添加参考图片/).click();
  await button(page, "同意").click();
  files.push(await stored(page, "/oss/sts", "file_url", () => choose(page, "从相册选择", picture)));

  await page.goto("/director/upload-face");
  await page.getByLabel("名称 *").fill("阿宁");
  files.push(
    await stored(page, "/images", "uploaded_urls", () => choose(page, "从相册选择", picture)),
  );

  await page.goto("/scene-painting");
  await button(page, /^必?选?.*添加参考图片/).click();
  await choose(page, "从相册选择", picture);
  await field(page, "请输入风格描述").fill("水彩");
  // This page sends the picture inside the order itself, so it is taken from the request instead
  // of from an address.
  const order = page.waitForRequest("**/universal-ai/generate-image");
  await button(page, "生成").click();
  files.push(Buffer.from((await order).postDataJSON().image_base64, "base64"));

  // Latin-1 turns each byte into one character, so the planted text stays searchable. The markers
  // JFIF and ftyp prove that real pictures and films were compared, not empty or failed replies.
  const contents = files.map((file) => file.toString("latin1"));
  expect(contents).toEqual(files.map(() => expect.stringMatching(/JFIF|ftyp/)));
  for (const text of [...contents, ...calls]) expect(text).not.toContain(PLACE);
});

test(
  "sends an ordinary photo, and one in HEIC as an upright JPEG",
  { tag: "@firefox" },
  async ({ page }) => {
    await openAsNewcomer(page);
    await page.goto("/create/image-gen");
    const send = (file: Awaited<ReturnType<typeof photo>>) =>
      stored(page, "/oss/sts", "file_url", () => choose(page, "从相册选择", file));

    await button(page, /^添加参考图片/).click();
    await button(page, "同意").click();
    expect(imageSize(await send(await photo(page)))).toMatchObject({ width: 390, type: "jpg" });

    await button(page, /^添加\(/).click();
    const buffer = await readFile("e2e/turned.heic");
    const sent = await send({ name: "turned.heic", mimeType: "image/heic", buffer });
    // The size is that of the stored pixels, so a height above the width shows that the picture
    // itself was turned upright.
    expect(imageSize(sent)).toMatchObject({ width: 96, height: 128, type: "jpg" });
  },
);
