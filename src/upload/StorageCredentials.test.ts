import { expect, it, vi } from "vitest";
import { fetchStorageCredentials } from "./StorageCredentials";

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
  ["an address", ADDRESS, ADDRESS],
  ["an address as Markdown code", ` \` ${ADDRESS}\` `, ADDRESS],
  ["only the signs of code", " `` ", undefined],
])("takes %s", async (_, file_url, expected) => {
  const reply = { code: 200, data: { ...DATA, file_url } };
  vi.spyOn(globalThis, "fetch").mockResolvedValueOnce(Response.json(reply));
  const credentials = await fetchStorageCredentials("a.jpg", false).catch(() => undefined);
  expect(credentials?.fileUrl).toBe(expected);
});
