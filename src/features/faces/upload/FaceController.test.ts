import { beforeEach, expect, it, vi } from "vitest";
import {
  createFace,
  getFace,
  getPublicFaces,
  getUserFaces,
  updateFace,
  uploadFaceImage,
} from "../../../api/faces";
import { makeFace } from "../../../api/testFace";
import { useTestServer } from "../../../api/testServer";
import type { FaceVisit } from "../uploadFacePage";
import { ownFaces } from "../../../saved/keptFaces";
import { FaceController } from "./FaceController";
import { priceProblem } from "./faceForm";

/** Here is nothing that could open a picture. */
vi.mock(import("../../../media/limitImageSize"), () => ({
  limitImageSize: async (file: File) => file,
}));

const server = useTestServer({ samples: "people" });
beforeEach(() => server.signIn(0));

let count = 0;
const gif = (content = `GIF89a${++count}`) =>
  new File([content], "侧脸.gif", { type: "image/gif" });

let kept: FaceVisit = {};
const open = (visit: FaceVisit = {}) => new FaceController(visit, (latest) => (kept = latest));
const states = ({ photos }: FaceController) => photos.map(({ state }) => state);
const facesNamed = async (name: string) =>
  (await getUserFaces()).filter((face) => face.name === name);

/** Opens a new face that already has so many pictures, and gives the path of its pictures too. */
async function openFilled(name: string, pictures: number) {
  const page = open();
  page.edit({ name });
  await page.add(Array.from({ length: pictures }, () => gif()));
  const [face] = await facesNamed(name);
  return { page, path: `/api/v1/faces/${face!.id}/images` };
}

it("makes one face for all pictures of the first pick, and saves what changed later", async () => {
  const page = open();
  expect([page.mayPick(), page.canFinish]).toEqual([false, false]);
  page.edit({ name: " 小满 ", description: "第一版" });
  await page.add([gif(), gif(), gif()]);
  expect(states(page)).toEqual(["uploaded", "uploaded", "uploaded"]);
  expect(page.isFilledIn).toBe(false);

  page.edit({ name: "阿满", description: "", newTag: "古装" });
  page.setPublic(true);
  page.edit({ price: "12.5" });
  expect(page.isFilledIn).toBe(true);
  expect(await page.finish()).toBe(true);

  expect(await facesNamed("小满")).toEqual([]);
  const [face, ...others] = await facesNamed("阿满");
  expect(others).toEqual([]);
  expect(face).toMatchObject({ description: "", tags: ["古装"], isPublic: true, price: 12.5 });
  expect(face!.imageUrls).toEqual(page.photos.map(({ url }) => url));
  expect(ownFaces.items.find(({ id }) => id === face!.id)?.imageUrls).toHaveLength(3);
});

const isOffered = async () => (await getPublicFaces()).some(({ name }) => name === "待售");

it("shows a public face to others once its maker is done, and never without a picture", async () => {
  const page = open();
  page.edit({ name: "待售" });
  page.setPublic(true);
  await page.add([gif()]);
  expect(await isOffered()).toBe(false);
  expect(page.isFilledIn).toBe(true);
  await page.finish();
  expect(await isOffered()).toBe(true);

  await page.remove(page.photos[0]!);
  expect([page.canFinish, page.photoProblem]).toEqual([false, "公开的人脸至少需要一张照片"]);
  expect(await isOffered()).toBe(false);
  expect(page.isFilledIn).toBe(true);
});

it("makes no second face when an answer was lost, even after a change and a reload", async () => {
  const page = open();
  page.edit({ name: "失联" });
  await server.fail({ path: "/api/v1/faces", lose_answer: true, times: 1 });
  await page.add([gif()]);
  expect(states(page)).toEqual(["failed"]);

  const reloaded = open(JSON.parse(JSON.stringify(kept)));
  reloaded.edit({ name: "重逢" });
  await reloaded.add([gif()]);
  await reloaded.finish();
  expect(await facesNamed("失联")).toEqual([]);
  expect(await facesNamed("重逢")).toHaveLength(1);
});

it("tries a failed picture again without the others, and has it once", async () => {
  const { page, path } = await openFilled("重试", 1);
  await server.fail({ path, lose_answer: true, times: 1 });
  await page.add([gif(), gif("<svg>")]);
  expect(states(page)).toEqual(["uploaded", "failed", "refused"]);
  await page.upload(page.photos[1]!);
  expect(states(page)).toEqual(["uploaded", "uploaded", "refused"]);
  const [face] = await facesNamed("重试");
  expect(face!.imageUrls).toHaveLength(2);
});

it("takes a removed picture off the server, and keeps one that could not be removed", async () => {
  const { page, path } = await openFilled("删图", 2);
  const [first, second] = page.photos;
  await server.fail({ path, status: 500, times: 1 });
  await page.remove(first!);
  expect(states(page)).toEqual(["uploaded", "uploaded"]);

  // The picture has gone, which only another look at the face tells.
  await server.fail({ path, lose_answer: true, times: 1 });
  await page.remove(first!);
  expect(page.photos).toEqual([second]);
  const [face] = await facesNamed("删图");
  expect(face!.imageUrls).toEqual([second!.url]);
});

it("keeps pictures that another device added after the list was read", async () => {
  const details = { name: "两台手机", description: "", tags: [], imageUrls: [], isPublic: false };
  const faceData = await createFace(details, "two-phones");
  const elsewhere = await uploadFaceImage(faceData.id, gif(), "elsewhere");
  const page = open({ isEdit: true, faceData });
  page.edit({ description: "新的介绍" });
  await page.add([gif()]);
  expect(await page.finish()).toBe(true);
  const face = await getFace(faceData.id);
  expect(face.description).toBe("新的介绍");
  expect(face.imageUrls).toEqual([elsewhere, page.photos[1]!.url]);
});

it("changes nothing that only another device has changed, and saves no picture that was given up", async () => {
  const details = { name: "转手", description: "", tags: [], isPublic: true, price: 9 };
  const face = await makeFace(details);
  const page = open({ isEdit: true, faceData: face });
  await server.fail({ path: `/api/v1/faces/${face.id}/images`, lose_answer: true, times: 1 });
  await page.add([gif()]);
  await page.remove(page.photos.at(-1)!);

  const elsewhere = await uploadFaceImage(face.id, gif(), "beside");
  expect((await getFace(face.id)).imageUrls).toHaveLength(3);
  await updateFace(face, { ...details, imageUrls: face.imageUrls, isPublic: false });
  page.edit({ description: "新的介绍" });
  expect(await page.finish()).toBe(true);
  expect(await getFace(face.id)).toMatchObject({
    description: "新的介绍",
    isPublic: false,
    price: 9,
    imageUrls: [...face.imageUrls, elsewhere],
  });
});

it.each([
  ["", true],
  ["0", true],
  [" 299.99 ", true],
  ["-1", false],
  ["abc", false],
  ["1e3", false],
])("takes the price %j: %s", (price, isGood) => {
  const form = { ...open().form, isPublic: true, price };
  expect(priceProblem(form) === undefined).toBe(isGood);
});
