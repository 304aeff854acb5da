/*
 * Drives FaceController against a test server and then asks that server what it really stored.
 * `server.fail` breaks a chosen request; with `lose_answer` the server does the work and only the
 * reply is lost, so a careless retry would show up as a second face or picture. Ending a page's
 * scope and calling `begin` again plays closing and reopening the app. Pages made with `open` skip
 * `onOpen`, so they neither continue old uploads nor load an existing face until something needs
 * it.
 */
import { beforeEach, expect, it, vi } from "vitest";
import {
  createFace,
  getFace,
  getPublicFaces,
  getUserFaces,
  updateFace,
  uploadFaceImage,
} from "../../../api/faces";
import { decided } from "../../../api/testDecision";
import { makeFace } from "../../../api/testFace";
import { plainFile } from "../../../api/testPlainFile";
import { useTestServer } from "../../../api/testServer";
import { SAMPLE_PEOPLE } from "../../../../server/sample/people";
import { pages } from "../../../kernel/PageStack";
import { limitImageSize } from "../../../media/limitImageSize";
import type { FaceVisit } from "../uploadFacePage";
import { ownFaces } from "../../../saved/faceLists";
import { FaceController } from "./FaceController";
import { priceProblem } from "./faceForm";

/** Node can't decode pictures. */
vi.mock(import("../../../media/limitImageSize"), () => ({
  limitImageSize: vi.fn(async (file: File) => file),
}));

const server = useTestServer({ samples: "people" });
beforeEach(() => server.signIn(0));

/**
 * Gives each picture its own content, "GIF89a1", then "GIF89a2", so that no two are the same file.
 */
let count = 0;
const gif = (content = `GIF89a${++count}`) => plainFile(content, "侧脸.gif");

const open = (visit: FaceVisit = {}) => new FaceController(visit, () => {});
/** Begins a new face as the page does, so that the form is stored. */
function begin(): FaceController {
  const page = open();
  page.onOpen();
  return page;
}
const states = ({ photos }: FaceController) => photos.map(({ state }) => state);
const facesNamed = async (name: string) =>
  (await getUserFaces()).filter((face) => face.name === name);

/**
 * The name has to be set before `add`, because creating the face throws while the form has a
 * problem. The returned path is the one that both uploads and deletions of pictures use, so a test
 * can make either fail.
 */
async function openFilled(name: string, pictures: number) {
  const page = open();
  page.edit({ name });
  await page.add(Array.from({ length: pictures }, () => gif()));
  const [face] = await facesNamed(name);
  return { page, path: `/api/v1/faces/${face!.id}/images` };
}

it("creates one face for several pictures, and saves what changed later", async () => {
  const page = open();
  // An empty name blocks picking, and without a face on the server there is nothing to finish.
  expect([page.mayPick(), page.canFinish]).toEqual([false, false]);
  page.edit({ name: " 小满 ", description: "第一版" });
  // The three uploads ask for the face at the same time and share one pending creation; otherwise
  // there would be three faces.
  await page.add([gif(), gif(), gif()]);
  expect(states(page)).toEqual(["uploaded", "uploaded", "uploaded"]);

  // The tag is only typed and `addTag` isn't called, yet it is expected among the saved tags.
  page.edit({ name: "阿满", description: "", newTag: "古装" });
  page.edit({ isPublic: true, price: "12.5" });
  expect(await page.finish(decided())).toBe(true);

  expect(await facesNamed("小满")).toEqual([]);
  const [face, ...others] = await facesNamed("阿满");
  expect(others).toEqual([]);
  expect(face).toMatchObject({ description: "", tags: ["古装"], isPublic: true, price: 12.5 });
  expect(face!.imageUrls).toEqual(page.photos.map(({ url }) => url));
  expect(ownFaces.items.find(({ id }) => id === face!.id)?.imageUrls).toHaveLength(3);
});

const isOffered = async () => (await getPublicFaces()).some(({ name }) => name === "待售");

it("offers a public face only after its author has finished, and never without a picture", async () => {
  const page = open();
  page.edit({ name: "待售", isPublic: true });
  await page.add([gif()]);
  expect(await isOffered()).toBe(false);
  expect(page.form.price).toBe("");
  // Stands in for the question whether the face should be free. `undefined` is a dismissed
  // question, so `finish` stops before it saves; `true` below sets the price to "0" and goes on.
  const question = vi.spyOn(pages, "openOverlay").mockResolvedValueOnce(undefined);
  expect(await page.finish(decided())).toBe(false);
  expect(await isOffered()).toBe(false);
  question.mockResolvedValueOnce(true);
  expect(await page.finish(decided())).toBe(true);
  expect(await isOffered()).toBe(true);

  await page.remove(page.photos[0]!, decided());
  // Losing the last picture makes the known face private, but the form still says public, and that
  // mismatch is the problem shown.
  expect([page.canFinish, page.photoProblem]).toEqual([false, "公开的人脸至少需要一张照片"]);
  expect(await isOffered()).toBe(false);
});

it("continues an earlier visit, and creates nothing twice after a lost answer", async () => {
  const first = begin();
  first.edit({ name: "失联", newTag: "古", isPublic: true, price: "9" });
  // The server creates the face, but the page never learns its id, so the picture fails too. The
  // draft keeps the request's details and key, and the second visit repeats exactly that request.
  await server.fail({ path: "/api/v1/faces", lose_answer: true, times: 1 });
  await first.add([gif()]);
  expect(states(first)).toEqual(["failed"]);
  first.scope.end();

  const second = begin();
  expect(second.form).toEqual(first.form);
  await expect.poll(() => states(second)).toEqual(["uploaded"]);
  const [face] = await facesNamed("失联");
  // Now an upload loses its answer. The third visit sends the phone's copy under the same name, so
  // the face ends with 2 pictures and not 3.
  await server.fail({ path: `/api/v1/faces/${face!.id}/images`, lose_answer: true, times: 1 });
  await second.add([gif()]);
  second.edit({ name: "重逢" });
  second.scope.end();

  const third = begin();
  await expect.poll(() => states(third)).toEqual(["uploaded", "uploaded"]);
  expect(await third.finish(decided())).toBe(true);
  third.scope.end();
  expect(await facesNamed("失联")).toEqual([]);
  const [found, ...others] = await facesNamed("重逢");
  expect(found).toMatchObject({ id: face!.id, tags: ["古"], isPublic: true, price: 9 });
  expect([found!.imageUrls.length, others.length]).toEqual([2, 0]);
  // A finished face leaves no draft behind, so the next new page starts blank.
  expect([open().form.name, open().photos]).toEqual(["", []]);
});

it("keeps a photo if the app is closed before it is scaled", async () => {
  let finish!: () => void;
  // Holds the scaling open until the test calls `finish`, to catch the moment when the photo is
  // picked but not yet ready to send.
  vi.mocked(limitImageSize).mockImplementationOnce(
    (photo) => new Promise((resolve) => (finish = () => resolve(photo))),
  );
  const first = begin();
  first.edit({ name: "匆匆" });
  void first.add([gif()]);
  // Scaling starts only after the copy was kept, so once `finish` is set the page can close
  // without losing the photo.
  await expect.poll(() => finish).toBeDefined();
  first.scope.end();

  const second = begin();
  // Photos are scaled one at a time, so the second page's photo would wait behind the first one
  // forever without this call.
  finish();
  await expect.poll(() => states(second)).toEqual(["uploaded"]);
  expect(await second.finish(decided())).toBe(true);
  second.scope.end();
});

it("retries only the failed picture, and stores it only once", async () => {
  const { page, path } = await openFilled("重试", 1);
  await server.fail({ path, lose_answer: true, times: 1 });
  // The first picture is stored but looks failed. The second isn't a real picture, so it is
  // refused and can't be retried.
  await page.add([gif(), gif("<svg>")]);
  expect(states(page)).toEqual(["uploaded", "failed", "refused"]);
  await page.upload(page.photos[1]!);
  expect(states(page)).toEqual(["uploaded", "uploaded", "refused"]);
  const [face] = await facesNamed("重试");
  // One picture from `openFilled` and one that was sent twice; a count of 3 would mean the retry
  // was stored again.
  expect(face!.imageUrls).toHaveLength(2);
});

it("keeps a picture for its owner if the login has run out", async () => {
  const first = begin();
  first.edit({ name: "再来" });
  await first.add([gif()]);
  await server.expire(SAMPLE_PEOPLE[0].phone);
  await first.add([gif()]);
  // An expired login counts as "failed" and not "refused", since a refused picture loses its copy
  // and the next visit would have nothing to send.
  expect(states(first)).toEqual(["uploaded", "failed"]);
  first.scope.end();

  await server.signIn(0);
  const second = begin();
  await expect.poll(() => states(second)).toEqual(["uploaded", "uploaded"]);
  expect(await second.finish(decided())).toBe(true);
});

it("deletes a removed picture on the server, and keeps one that couldn't be deleted", async () => {
  const { page, path } = await openFilled("删图", 2);
  const [first, second] = page.photos;
  // Here nothing is deleted. The page loads the face, still finds the address there, and puts the
  // picture back to "uploaded".
  await server.fail({ path, status: 500, times: 1 });
  await page.remove(first!, decided());
  expect(states(page)).toEqual(["uploaded", "uploaded"]);

  // The server deletes the picture, but the answer is lost. The page only notices by loading the face.
  await server.fail({ path, lose_answer: true, times: 1 });
  await page.remove(first!, decided());
  expect(page.photos).toEqual([second]);
  const [face] = await facesNamed("删图");
  expect(face!.imageUrls).toEqual([second!.url]);
});

it("keeps pictures that another device added after the list was read", async () => {
  const details = { name: "两台手机", description: "", tags: [], imageUrls: [], isPublic: false };
  const faceData = await createFace(details, "two-phones");
  // `faceData` was read before this upload and lists no pictures, so the page must discover this
  // one by itself.
  const elsewhere = await uploadFaceImage(faceData.id, gif(), "elsewhere");
  const page = open({ isEdit: true, faceData });
  page.edit({ description: "新的介绍" });
  await page.add([gif()]);
  expect(await page.finish(decided())).toBe(true);
  const face = await getFace(faceData.id);
  expect(face.description).toBe("新的介绍");
  // Loading the face puts the stored picture first and the waiting one after it, hence index 1 for
  // the page's own.
  expect(face.imageUrls).toEqual([elsewhere, page.photos[1]!.url]);
});

it("keeps changes from another device, and doesn't save a failed picture that was removed", async () => {
  const details = { name: "转手", description: "", tags: [], isPublic: true, price: 9 };
  const face = await makeFace(details);
  const page = open({ isEdit: true, faceData: face });
  await server.fail({ path: `/api/v1/faces/${face.id}/images`, lose_answer: true, times: 1 });
  await page.add([gif()]);
  // The server has this picture although the page saw a failure. `finish` sends it again to learn
  // its address, and then leaves that address out of what it saves.
  page.giveUp(page.photos.at(-1)!);

  const elsewhere = await uploadFaceImage(face.id, gif(), "beside");
  // The face's first picture, the one given up and the one from the other device.
  expect((await getFace(face.id)).imageUrls).toHaveLength(3);
  const isPrivate = { ...details, imageUrls: face.imageUrls, isPublic: false };
  const { imageUrls } = await updateFace(face, isPrivate, decided());
  page.edit({ description: "新的介绍" });
  expect(await page.finish(decided())).toBe(true);
  // Only the description was edited here, so the other device's `isPublic: false` wins over the
  // older value in the form.
  expect(await getFace(face.id)).toMatchObject({
    description: "新的介绍",
    isPublic: false,
    price: 9,
    imageUrls: [imageUrls[0], elsewhere],
  });
});

// An empty price passes because `finish` asks about it later. "1e3" is refused although JavaScript
// would read it as 1000.
it.each([
  ["", true],
  ["0", true],
  [" 299.99 ", true],
  ["-1", false],
  ["abc", false],
  ["1e3", false],
])("accepts the price %j: %s", (price, isGood) => {
  const form = { ...open().form, isPublic: true, price };
  expect(priceProblem(form) === undefined).toBe(isGood);
});
