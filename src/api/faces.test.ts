/*
 * Runs the face functions against a test server, from creating and changing a face to its
 * pictures, its sale and what buyers keep. Each test starts signed in as the first sample person,
 * who makes the faces; tests about other people sign in as the second and sometimes switch back.
 * Only the redirect test puts small servers of its own in place of the test server.
 */
import { once } from "node:events";
import { createServer, type RequestListener } from "node:http";
import type { AddressInfo } from "node:net";
import { beforeEach, expect, it, onTestFinished } from "vitest";
import {
  createFace,
  deleteFaceImages,
  type FaceDetails,
  getFace,
  getPublicFaces,
  getUserAccessibleFaces,
  getUserFaces,
  purchaseFace,
  updateFace,
  uploadFaceImage as sendFaceImage,
} from "./faces";
import type { FaceModel } from "./FaceModel";
import { environment } from "./environment";
import type { PlainFile } from "./PlainFile";
import { session } from "./Session";
import { decided } from "./testDecision";
import { makeFace } from "./testFace";
import { plainFile } from "./testPlainFile";
import { useTestServer } from "./testServer";

const server = useTestServer({ samples: "people" });
beforeEach(() => server.signIn(0));

const PNG = Buffer.from("iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk", "base64");
const photo = (bytes: BlobPart = PNG) => plainFile(bytes, "侧脸.PNG");

const TERMS = { method: "alipay", checkoutId: "cart" } as const;
const details: FaceDetails = {
  name: "小渔",
  description: "守塔人的女儿",
  tags: ["现代"],
  imageUrls: [],
  isPublic: false,
  price: 0,
};
/**
 * Each creation and upload gets a key of its own, so that two calls with equal contents, such as
 * the two uploads in the first test, stay two requests.
 */
let lastKey = 0;
const create = (changes: Partial<FaceDetails> = {}) =>
  createFace({ ...details, ...changes }, `face-${++lastKey}`);
const uploadFaceImage = (id: string, image: PlainFile) =>
  sendFaceImage(id, image, `image-${++lastKey}`);
const ids = (faces: { id: string }[]) => faces.map(({ id }) => id);
const image = (url: string) => fetch(new URL(url, environment.apiRootUrl));

/**
 * Port 0 lets the system pick a free port, which is known only once the server listens, so the
 * address is read after that event. The server closes when the test ends.
 */
async function serve(answer: RequestListener): Promise<string> {
  const other = createServer(answer).listen(0, "127.0.0.1");
  onTestFinished(() => void other.close());
  await once(other, "listening");
  return `http://127.0.0.1:${(other.address() as AddressInfo).port}`;
}

it("keeps the pictures of a face until they are deleted", async () => {
  const { id } = await create();
  const urls = await Promise.all([uploadFaceImage(id, photo()), uploadFaceImage(id, photo())]);
  const [first, second] = urls;
  // The uploads run side by side, so either picture may come first; sorting both lists keeps the
  // order out of the comparison.
  expect((await getFace(id)).imageUrls.toSorted()).toEqual(urls.toSorted());
  const shown = await image(first);
  expect(shown.headers.get("content-type")).toBe("image/png");
  expect(Buffer.from(await shown.arrayBuffer())).toEqual(PNG);
  // Face pictures are served only under `/media/uploads/`.
  const stored = first.replace("/media/uploads/", "/media/storage/nimbo-uploads/faces/");
  expect((await image(stored)).status).toBe(404);

  await deleteFaceImages(id, [first], decided());
  expect((await getFace(id)).imageUrls).toEqual([second]);
  for (const size of ["", "?x-oss-process=image/resize,w_160"])
    expect((await image(first + size)).status).toBe(404);
  // The address is already gone by now, so the server counts it as one failure instead of passing
  // over it.
  await expect(deleteFaceImages(id, [first], decided())).rejects.toThrow("1张图片删除失败");
});

it("follows a redirect, but sends no token to another host and accepts no face from it", async () => {
  const seen: string[] = [];
  // `answer` reads this at each request, so setting it later sends the next creation to another
  // address.
  let location = "/moved";
  const answer: RequestListener = ({ url = "", method, headers }, response) => {
    if (url === "/api/v1/faces") return void response.writeHead(307, { location }).end();
    // Leaves out the logout of the former test's login, which may arrive late.
    if (url.startsWith("/auth/")) return void response.end();
    seen.push(`${method} ${url} ${headers.authorization ? "with" : "without"} login`);
    response.end(JSON.stringify({ id: "moved", user_id: "me" }));
  };
  const { apiRootUrl } = environment;
  onTestFinished(() => void (environment.apiRootUrl = apiRootUrl));
  environment.apiRootUrl = await serve(answer);

  expect(await create()).toMatchObject({ id: "moved" });
  // The second server differs only in its port, and that already makes it foreign. It answers with
  // a valid face, so the refusal comes from where the answer was, not from what it said.
  location = `${await serve(answer)}/away`;
  await expect(create()).rejects.toThrow("跟随重定向失败");
  expect(seen).toEqual(["POST /moved with login", "POST /away without login"]);
});

it("takes nothing but pictures of a fair size", async () => {
  const { id } = await create();
  await expect(uploadFaceImage(id, photo("<svg onload='alert(1)'>"))).rejects.toThrow("仅支持");
  // Starts like a picture and is larger than 5 MiB by just the length of `PNG`, so only the size
  // can be the reason to refuse it.
  const huge = photo(Buffer.concat([PNG, Buffer.alloc(5 * 1024 * 1024)]));
  await expect(uploadFaceImage(id, huge)).rejects.toThrow("不能超过5MB");
  await expect(create({ imageUrls: ["javascript:alert(1)"] })).rejects.toThrow("图片地址无效");
  expect((await getFace(id)).imageUrls).toEqual([]);
});

it("can lose its description", async () => {
  const face = await create();
  expect(await updateFace(face, { ...details, description: "" }, decided())).toMatchObject({
    description: "",
  });
});

it("belongs to whoever made it, and to buyers once it is public", async () => {
  const hidden = await create();
  // `create` can't offer a face to others, since `createFace` sends `is_public` as false whatever
  // the details say.
  const offered = await makeFace({ ...details, isPublic: true });
  expect(ids(await getUserFaces())).toEqual(expect.arrayContaining([hidden.id, offered.id]));
  await expect(purchaseFace(offered.id, TERMS, "own")).rejects.toThrow("不能购买自己的作品");

  await server.signIn(1);
  // To others a private face seems not to exist, while a public one admits that it belongs to
  // someone else.
  await expect(getFace(hidden.id)).rejects.toThrow("内容不存在");
  await expect(purchaseFace(hidden.id, TERMS, "hidden")).rejects.toThrow("内容不存在");
  await expect(updateFace(offered, details, decided())).rejects.toThrow("只能修改自己的内容");
  await expect(uploadFaceImage(offered.id, photo())).rejects.toThrow("只能修改自己的内容");

  expect(ids(await getUserAccessibleFaces())).not.toContain(offered.id);
  expect(await purchaseFace(offered.id, TERMS, "first")).toMatchObject({ status: "completed" });
  expect(await purchaseFace(offered.id, TERMS, "second")).toEqual({ status: "owned" });
  const usable = await getUserAccessibleFaces();
  expect(usable.find(({ id }) => id === offered.id)?.isPurchased).toBe(true);
  expect(ids(usable)).not.toContain(hidden.id);

  await session.logout();
  expect(ids(await getPublicFaces())).toContain(offered.id);
  expect(ids(await getPublicFaces())).not.toContain(hidden.id);
  await expect(getUserFaces()).rejects.toThrow("请先登录");
});

it("keeps a photo for its buyer that the seller deletes, and that the market no longer shows", async () => {
  const face = await makeFace({ ...details, isPublic: true });
  const { id, imageUrls } = face;
  const second = await uploadFaceImage(id, photo());
  // An update sends the whole list of pictures, so both are named here; `details` alone would send
  // an empty list.
  await updateFace(
    face,
    { ...details, isPublic: true, imageUrls: [...imageUrls, second] },
    decided(),
  );
  const picturesIn = (faces: FaceModel[]) => faces.find((each) => each.id === id)?.imageUrls;
  await server.signIn(1);
  await purchaseFace(id, TERMS, "whole");

  await server.signIn(0);
  await deleteFaceImages(id, imageUrls, decided());
  expect(picturesIn(await getUserFaces())).toEqual([second]);
  expect((await image(imageUrls[0]!)).status).toBe(404);
  await server.signIn(1);
  expect(picturesIn(await getPublicFaces())).toEqual([second]);
  // The buyer still gets both pictures, the deleted one in front. Its former address gave a 404
  // above, so the buyer's list must name another address for it.
  const [first, ...others] = picturesIn(await getUserAccessibleFaces())!;
  expect(others).toEqual([second]);
  expect((await image(first!)).status).toBe(200);
});
