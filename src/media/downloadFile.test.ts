/*
 * Tests `fetchFile` against a local HTTP server, whose answer depends on the path: a file with its
 * length, a file without it, a 404, or silence. The server must be listening before the tests run,
 * since they build their addresses from `root`.
 */
import { once } from "node:events";
import { createServer, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import { afterAll, beforeAll, expect, it, vi } from "vitest";
import { NetworkError } from "../api/ApiError";
import { fetchFile } from "./downloadFile";

const FILE = "x".repeat(100_000);

let server: Server;
let root: string;

beforeAll(async () => {
  server = createServer((request, reply) => {
    if (request.url === "/gone") return reply.writeHead(404).end();
    // Leaves the request open, so that no reply can come before the timeout.
    if (request.url === "/silent") return undefined;
    // For other paths this is `false`, which adds no header when spread.
    const length = request.url === "/known" && { "content-length": FILE.length };
    reply.writeHead(200, { "content-type": "video/mp4", ...length }).write(FILE.slice(0, 40_000));
    return reply.end(FILE.slice(40_000));
  }).listen(0, "127.0.0.1");
  // Port 0 lets the system pick a free port, which is known only once the server listens.
  await once(server, "listening");
  root = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});
afterAll(() => void server.close());

async function fetchWithProgress(path: string) {
  const progress: number[] = [];
  const onProgress = (ratio: number) => void progress.push(ratio);
  const file = await fetchFile(root + path, { onProgress });
  return { file, progress };
}

it("reports its progress, up to 1", async () => {
  const { file, progress } = await fetchWithProgress("/known");
  expect([file.size, file.type]).toEqual([FILE.length, "video/mp4"]);
  // Equals its sorted copy only if the ratios never fall.
  expect(progress).toEqual(progress.toSorted((a, b) => a - b));
  expect(progress.at(-1)).toBe(1);
});

it("reports no progress when the length is unknown, but completes", async () => {
  const { file, progress } = await fetchWithProgress("/unknown");
  expect([file.size, progress]).toEqual([FILE.length, []]);
});

it("fails when the file doesn't exist, or the server doesn't answer", async () => {
  await expect(fetchFile(`${root}/gone`)).rejects.toThrow("404");
  // No server answers at this address, so `fetch` itself rejects.
  await expect(fetchFile("http://127.0.0.1:1/")).rejects.toThrow(NetworkError);
});

it("fails when the server sends nothing for a long time", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  const failure = expect(fetchFile(`${root}/silent`)).rejects.toThrow(NetworkError);
  // `fetchFile` has set its timer before its first `await`, so the faked clock already holds it.
  // The expectation above is attached by now, so the rejection doesn't go unhandled.
  vi.advanceTimersByTime(30_000);
  vi.useRealTimers();
  await failure;
});
