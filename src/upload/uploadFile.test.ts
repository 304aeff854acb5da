import { beforeEach, expect, it, vi } from "vitest";
import { session } from "../api/Session";
import { useTestServer } from "../api/testServer";
import { FileUpload } from "./FileUpload";
import { type Sending, sendRequest } from "./sendRequest";
import { uploadFile } from "./uploadFile";

const MIB = 1024 * 1024;

// Node.js has no XMLHttpRequest.
vi.mock("./sendRequest");
// Node.js can't draw pictures.
vi.mock("../media/limitImageSize", () => ({ limitImageSize: async (picture: File) => picture }));
vi.mock("../platform/probeNetworkReachable", () => ({
  probeNetworkReachable: async () => true,
}));

const server = useTestServer({ samples: "people" });
/**
 * Calling `pass` sends the request on to the server. A test may instead give its own answer, throw
 * or wait.
 */
let meddle: (sending: Sending, pass: () => Promise<Response>) => Promise<Response>;
let sent: string[];

beforeEach(async () => {
  sent = [];
  meddle = (_, pass) => pass();
  vi.mocked(sendRequest).mockImplementation(async (sending) => {
    const { url, signal, body, onProgress } = sending;
    signal.throwIfAborted();
    const { searchParams } = new URL(url);
    // A part is noted as "PUT 3", other requests by the names in their query, as in "GET
    // uploadId", and a file sent whole as "PUT ".
    sent.push(`${sending.method} ${searchParams.get("partNumber") ?? [...searchParams.keys()]}`);
    // Half the body is reported before the outcome is known, so a failed try has already counted
    // bytes that its retry sends again. Without onProgress, the argument isn't evaluated, so a
    // missing body does no harm.
    onProgress?.(body!.size / 2);
    const answer = await meddle(sending, () => fetch(url, sending));
    const text = await answer.text();
    return { status: answer.status, text, header: (name) => answer.headers.get(name) };
  });
  await server.signIn();
});

let made = 0;
/** Each file differs from all others. */
function sound(size: number, name = "song.mp3"): File {
  // The shift repeats every 7 bytes, which doesn't divide 1 MiB. Neighbouring parts therefore
  // differ, and parts stored in the wrong order would fail the comparison.
  const bytes = new Uint8Array(size).map((_, index) => (index * 31) >> (index % 7));
  bytes[0] = ++made;
  return new File([bytes], name, { lastModified: 1 });
}

async function expectStored(url: string, file: File): Promise<Response> {
  const stored = await fetch(url);
  const [bytes, original] = await Promise.all([stored.arrayBuffer(), file.arrayBuffer()]);
  expect(Buffer.from(bytes).equals(Buffer.from(original))).toBe(true);
  return stored;
}

/**
 * Counts tries, so a part that is sent again counts twice. A file sent whole has no part number
 * and isn't counted.
 */
const partsSent = () => sent.filter((call) => /^PUT \d/.test(call)).length;

it("sends a small file in one piece", async () => {
  // The name has a space, Chinese characters and an ending in capitals, which must still give the
  // type image/jpeg.
  const picture = sound(3000, "我的 照片.JPG");
  const fileUrl = await uploadFile(picture);
  expect(sent).toEqual(["PUT "]);
  const stored = await expectStored(fileUrl, picture);
  expect(stored.headers.get("content-type")).toBe("image/jpeg");
});

/** Begins an upload, and cancels it after about this many parts. Returns the file's address. */
async function breakOff(file: File, parts: number): Promise<string> {
  const person = new AbortController();
  let place = "";
  sent = [];
  meddle = async ({ url }, pass) => {
    place = url.split("?")[0]!;
    const answer = await pass();
    // The abort waits for the server's answer, so that there are stored parts to go on with.
    if (partsSent() >= parts) person.abort();
    return answer;
  };
  const upload = uploadFile(file, { signal: person.signal });
  await expect(upload).rejects.toMatchObject({ name: "AbortError" });
  meddle = (_, pass) => pass();
  return place;
}

it("goes on with the missing parts after it was broken off", async () => {
  // Makes seven parts, six of 1 MiB and a last one of half that size.
  const song = sound(6.5 * MIB);
  const place = await breakOff(song, 5);
  sent = [];
  const progress: number[] = [];
  const fileUrl = await uploadFile(song, { onSendProgress: (bytes) => progress.push(bytes) });
  expect(fileUrl).toBe(place);
  expect(partsSent()).toBeLessThan(7);
  // The first report must already include at least one part stored before the break.
  expect(progress[0]).toBeGreaterThanOrEqual(MIB);
  expect(progress.at(-1)).toBe(song.size);
  await expectStored(fileUrl, song);
});

it("doesn't continue the upload of a lasting file with a reference, which will be deleted", async () => {
  const song = sound(5 * MIB);
  const place = await breakOff(song, 4);
  expect(await uploadFile(song, { isReference: true })).not.toBe(place);
});

it("deletes a reference that is removed from its form, but not when the form closes", async () => {
  const [removed, left] = [new FileUpload(sound(10)), new FileUpload(sound(10))];
  await Promise.all([removed.send(), left.send()]);
  left.end();
  removed.remove();
  // The deletion runs in the background, so the test asks until it shows. Only then does it make
  // sense to check that the other file is still there.
  await expect.poll(async () => (await fetch(removed.url!)).status).toBe(404);
  expect((await fetch(left.url!)).status).toBe(200);
});

it("rejects if a reference can't be sent, and sends it at the next try", async () => {
  const upload = new FileUpload(sound(10));
  meddle = async () => new Response("", { status: 403 });
  await expect(upload.send()).rejects.toThrow();
  expect(upload.state).toBe("failed");
  meddle = (_, pass) => pass();
  await upload.send();
  expect(upload.url).toBeDefined();
});

it("starts over if the storage has forgotten the parts", async () => {
  const song = sound(5 * MIB);
  const place = await breakOff(song, 4);
  sent = [];
  // Only the question about the stored parts fails; everything else reaches the server.
  meddle = async (sending, pass) =>
    sending.method === "GET"
      ? new Response("<Error><Code>NoSuchUpload</Code></Error>", { status: 404 })
      : pass();
  expect(await uploadFile(song)).toBe(place);
  // All five parts go again, even those stored before the break.
  expect(partsSent()).toBe(5);
  await expectStored(place, song);
});

it("retries after temporary failures, and never reports less progress than before", async () => {
  await server.fail({ path: "/api/v1/oss/sts", status: 503, times: 1 });
  const song = sound(3 * MIB);
  const progress: number[] = [];
  const troubles = new Map<string, () => Response | Promise<never>>([
    ["1", () => new Response("", { status: 500 })],
    ["2", () => new Response("<Error><Code>SlowDown</Code></Error>", { status: 429 })],
    ["3", () => Promise.reject(new DOMException("", "NetworkError"))],
  ]);
  meddle = async ({ url }, pass) => {
    const part = new URL(url).searchParams.get("partNumber") ?? "";
    const trouble = troubles.get(part);
    // Each trouble strikes once, so the second try of the part gets through.
    troubles.delete(part);
    return trouble ? trouble() : pass();
  };
  const fileUrl = await uploadFile(song, { onSendProgress: (bytes) => progress.push(bytes) });
  // The list equals its own sorted set only if no value falls or repeats, although three parts had
  // reported bytes before they failed.
  expect(progress).toEqual([...new Set(progress)].toSorted((a, b) => a - b));
  await expectStored(fileUrl, song);
});

it("doesn't retry after a refusal", async () => {
  meddle = async () => new Response("<Error><Code>EntityTooLarge</Code></Error>", { status: 400 });
  await expect(uploadFile(sound(10))).rejects.toMatchObject({ code: "EntityTooLarge" });
  expect(sent).toHaveLength(1);
});

it("recognises a finished upload whose last answer was lost", async () => {
  const song = sound(2 * MIB);
  let isGone = false;
  meddle = async (sending, pass) => {
    if (isGone) throw new Error("the page is closed");
    const answer = await pass();
    // The POST ending in "?uploads" begins an upload, and the other one finishes it. The server
    // has handled that one by now, so only its answer is lost.
    isGone = sending.method === "POST" && !sending.url.endsWith("?uploads");
    // The text must contain none of the words that mark a network fault, or the request would be
    // retried.
    if (isGone) throw new Error("the page is closed");
    return answer;
  };
  await expect(uploadFile(song)).rejects.toThrow("the page is closed");
  isGone = false;
  sent = [];
  const fileUrl = await uploadFile(song);
  // One question about the upload and one about the file are enough; no part is sent again.
  expect(sent).toEqual(["GET uploadId", "HEAD "]);
  await expectStored(fileUrl, song);
});

it("sends one file at a time, but urgent ones at once, and ends a cancelled upload that still waits", async () => {
  const person = new AbortController();
  const ended: string[] = [];
  const uploads = ["a", "b", "c"].map((name) => {
    const signal = name === "b" ? person.signal : undefined;
    return uploadFile(sound(1000, `${name}.mp3`), { signal }).then(
      () => ended.push(name),
      () => ended.push(`${name} gave up`),
    );
  });
  // At this point "a" has the only turn in the queue, so "b" is cancelled before it sends
  // anything.
  person.abort();
  const firstMayEnd = new AbortController();
  meddle = async (_, pass) => {
    // Replaced before the wait, so that only the first request is held and the urgent one passes.
    meddle = (__, passOn) => passOn();
    await new Promise((end) => firstMayEnd.signal.addEventListener("abort", end));
    return pass();
  };
  await vi.waitFor(() => expect(sent).toHaveLength(1));
  await uploadFile(sound(1000), { isUrgent: true });
  // "a" is still held here, which shows that neither the urgent file nor the end of "b" waited for
  // it.
  expect(ended).toEqual(["b gave up"]);
  firstMayEnd.abort();
  await Promise.all(uploads);
  expect(ended).toEqual(["b gave up", "a", "c"]);
  // One request each for "a", "c" and the urgent file.
  expect(sent).toHaveLength(3);
});

it.each([
  ["notes.txt", 10, "不支持的文件类型: txt"],
  ["song.mp3", 0, "文件大小为 0"],
  ["film.mp4", 1000, /^所选文件不是有效的视频容器/],
])("refuses %s with %i bytes", async (name, size, reason) => {
  // Repeated letters are no video container, so "film.mp4" is refused for its content, while the
  // other two fail by ending or size.
  await expect(uploadFile(new File(["a".repeat(size)], name))).rejects.toThrow(reason);
  expect(sent).toEqual([]);
});

it("refuses a guest", async () => {
  await session.logout();
  await expect(uploadFile(sound(10))).rejects.toThrow("用户未登录");
});

it("ends all uploads, also those that wait, when another person signs in", async () => {
  const song = sound(5 * MIB);
  let leaving: Promise<unknown> | undefined;
  meddle = async (_, pass) => {
    const answer = await pass();
    // Several answers may get here, but ??= starts the sign-in once and lets them all wait for it.
    if (partsSent() > 2) await (leaving ??= server.signIn(1));
    return answer;
  };
  // The second file is still waiting in the queue behind the song, and must be rejected as well.
  const uploads = await Promise.allSettled([uploadFile(song), uploadFile(sound(10))]);
  expect(uploads.map(({ status }) => status)).toEqual(["rejected", "rejected"]);
  expect(partsSent()).toBeLessThan(5);
});

it("goes on with new credentials after the old ones have expired", async () => {
  const song = sound(5 * MIB);
  let hasWaited = false;
  meddle = (sending, pass) => {
    // The clock jumps by 61 minutes just before part 4 arrives, so credentials that were good for
    // the first parts are refused.
    if (sending.url.includes("partNumber=4") && !hasWaited) {
      hasWaited = true;
      server.pass(61 * 60_000);
    }
    return pass();
  };
  const fileUrl = await uploadFile(song);
  // More than five tries for five parts shows that at least one was refused and sent again.
  expect(partsSent()).toBeGreaterThan(5);
  await expectStored(fileUrl, song);
});
