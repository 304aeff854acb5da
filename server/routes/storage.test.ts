import { createCanvas, loadImage } from "@napi-rs/canvas";
import { statfsSync } from "node:fs";
import { tmpdir } from "node:os";
import { afterAll, beforeAll, expect, it, vi } from "vitest";
import { signV1 } from "../../src/upload/signV1";
import { signV4 } from "../../src/upload/signV4";
import type { StorageCredentials } from "../../src/upload/StorageCredentials";
import { encodePath, encodeQuery, type Sign } from "../../src/upload/UnsignedRequest";
import { createServer } from "../createServer";
import { SAMPLE_PASSWORD, SAMPLE_PEOPLE } from "../sample/people";
import { testClient } from "../testClient";

vi.mock("node:fs", async (load) => {
  const fs = await load<typeof import("node:fs")>();
  return { ...fs, statfsSync: vi.fn(fs.statfsSync) };
});

const app = createServer({ hasDevCalls: true, samples: "people" });
afterAll(() => app.close());

let credentials: StorageCredentials;
let ownFolder: string;

beforeAll(async () => {
  const { post } = testClient(app);
  const [{ phone }] = SAMPLE_PEOPLE;
  const login = await post("/api/v2/login/password", { phone, password: SAMPLE_PASSWORD });
  const { data } = await post("/api/v1/oss/sts", { file_name: "a.png" }, login.data);
  credentials = {
    accessKeyId: data.access_key_id,
    accessKeySecret: data.access_key_secret,
    securityToken: data.security_token,
    bucket: data.bucket,
    region: data.region,
    endpoint: data.endpoint,
    objectKey: data.object_key,
    fileUrl: data.file_url,
  };
  ownFolder = credentials.objectKey.split("/").slice(0, 2).join("/");
});

interface Options {
  key?: string;
  type?: string;
  query?: Record<string, string>;
  sign?: Sign;
  forged?: Partial<StorageCredentials>;
  payload?: Buffer;
}

async function signedPut({
  key = `${ownFolder}/a.png`,
  type = "image/png",
  ...options
}: Options = {}) {
  const { query = {}, sign = signV4, forged } = options;
  const { bucket } = credentials;
  const unsigned = {
    method: "PUT",
    bucket,
    key,
    query,
    headers: { "content-type": type },
  } as const;
  const headers = await sign(unsigned, { ...credentials, ...forged }, new Date());
  const url = `/media/storage/${bucket}/${encodePath(key)}?${encodeQuery(query)}`;
  return { method: "PUT", url, headers } as const;
}

async function put({ payload = Buffer.from("0123456789"), ...options }: Options = {}) {
  const request = await signedPut(options);
  const reply = await app.inject({ ...request, payload });
  const code = /<Code>(.*)<\/Code>/.exec(reply.body)?.[1];
  return { status: reply.statusCode, code, url: request.url };
}

it.each([
  ["the newer signature", {}],
  ["the older signature", { sign: signV1 }],
])("accepts %s, also for a file name full of special characters", async (_, options) => {
  const key = `${ownFolder}/夏天 (1)+'2'*!&=.png`;
  const { status, url } = await put({ ...options, key });
  expect(status).toBe(200);
  const piece = await app.inject({ url, headers: { range: "bytes=-3" } });
  expect([piece.statusCode, piece.body]).toEqual([206, "789"]);
  expect(piece.headers).toMatchObject({
    "content-range": "bytes 7-9/10",
    "content-type": "image/png",
    "x-content-type-options": "nosniff",
  });
});

it.each<[string, string, Options]>([
  ["another person's folder", "AccessDenied", { key: "uploads/somebody/a.png" }],
  ["a folder that begins alike", "AccessDenied", { key: `uploads/${SAMPLE_PEOPLE[0].id}0/a.png` }],
  ["another secret", "SignatureDoesNotMatch", { forged: { accessKeySecret: "x" } }],
  ["another secret", "SignatureDoesNotMatch", { forged: { accessKeySecret: "x" }, sign: signV1 }],
  ["another token", "InvalidSecurityToken", { forged: { securityToken: "x" } }],
  ["an unknown key", "InvalidAccessKeyId", { forged: { accessKeyId: "x" } }],
  ["an unknown upload", "NoSuchUpload", { query: { uploadId: "x", partNumber: "1" } }],
])("refuses %s: %s", async (_, code, options) => {
  expect((await put(options)).code).toBe(code);
});

it("takes the same file again, but no other in its place", async () => {
  const key = `${ownFolder}/final.png`;
  expect((await put({ key })).status).toBe(200);
  expect((await put({ key })).status).toBe(200);
  expect(await put({ key, payload: Buffer.from("other") })).toMatchObject({
    code: "FileAlreadyExists",
  });
});

it("tells that an upload doesn't fit on the disk any more", async () => {
  const origin = await app.listen();
  const { url, ...request } = await signedPut({ key: `${ownFolder}/late.png` });
  const disk = statfsSync(tmpdir());
  const asked = vi.mocked(statfsSync).mockReturnValueOnce(disk).mockReturnValueOnce(disk);
  asked.mockReturnValueOnce({ ...disk, bavail: 0 });
  const reply = await fetch(origin + url, { ...request, body: Buffer.alloc(1_000_000) });
  expect([reply.status, await reply.text()]).toEqual([
    507,
    expect.stringContaining("存储空间不足"),
  ]);
});

it.each(["text/html", "image/svg+xml", "image/png;a=<b>"])(
  "serves %s only as a download",
  async (type) => {
    const { url } = await put({ type });
    const { headers } = await app.inject({ url });
    expect(headers).toMatchObject({
      "content-type": "application/octet-stream",
      "content-disposition": "attachment",
    });
  },
);

it(
  "gives a copy of a picture that fills the place asked for, and never enlarges it",
  { timeout: 30_000 },
  async () => {
    const payload = createCanvas(800, 400).toBuffer("image/png");
    const { url } = await put({ key: `${ownFolder}/wide.png`, payload });
    const sizeFor = async (place: string) => {
      const { rawPayload } = await app.inject(`${url}x-oss-process=image/resize,${place}`);
      const { width, height } = await loadImage(rawPayload);
      return [width, height];
    };
    expect(await sizeFor("w_160")).toEqual([160, 80]);
    expect(await sizeFor("w_161")).toEqual([320, 160]);
    expect(await sizeFor("m_mfit,w_160,h_160")).toEqual([320, 160]);
    expect(await sizeFor("w_1080")).toEqual([800, 400]);
    expect(await sizeFor("w_0")).toEqual([800, 400]);
  },
);
