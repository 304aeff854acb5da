/*
 * Checks how the file's address is read from a credentials reply: plain, wrapped in Markdown
 * backticks, or with nothing between them. Each case feeds one mocked reply to
 * `fetchStorageCredentials`, and only `file_url` differs.
 */
import { expect, it, vi } from "vitest";
import { environment } from "../api/environment";
import { fetchStorageCredentials } from "./StorageCredentials";

environment.apiRootUrl = "http://localhost";
const ADDRESS = "https://files.example/a.jpg";
const DATA = {
  access_key_id: "id",
  access_key_secret: "secret",
  security_token: "token",
  bucket: "b",
  region: "r",
  endpoint: "files.example",
  object_key: "a.jpg",
};

it.each([
  ["an address", ADDRESS, { fileUrl: ADDRESS }],
  ["an address as Markdown code", ` \` ${ADDRESS}\` `, { fileUrl: ADDRESS }],
  ["nothing but the signs of code", " `` ", { message: "请求失败" }],
])("reads %s", async (_, file_url, outcome) => {
  const reply = { code: 200, data: { ...DATA, file_url } };
  vi.spyOn(globalThis, "fetch").mockResolvedValueOnce(Response.json(reply));
  const credentials = fetchStorageCredentials("a.jpg", false);
  // A failure is turned into a plain value, so one comparison serves both outcomes.
  expect(await credentials.catch((failure: unknown) => failure)).toMatchObject(outcome);
});
