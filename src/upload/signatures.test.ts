/*
 * Checks both ways of signing against fixed examples. Each test builds the text to sign, then
 * applies hmac with a given key and compares the signature. The V4 key is given ready-made, so the
 * chain of keys in signV4 isn't run here.
 */
import { expect, it } from "vitest";
import { hex, hmac } from "./digests";
import { textToSignV1 } from "./signV1";
import { textToSignV4 } from "./signV4";

it("signs the documented V4 example", async () => {
  const request = {
    method: "PUT",
    bucket: "examplebucket",
    key: "exampleobject",
    query: {},
    headers: {
      "content-disposition": "attachment",
      "content-length": "3",
      "content-md5": "ICy5YqxZB1uWSwcVLSNLcA==",
      "content-type": "text/plain",
      "x-oss-content-sha256": "UNSIGNED-PAYLOAD",
      "x-oss-date": "20250411T064124Z",
    },
  };
  const text = await textToSignV4(request, "20250411/cn-hangzhou/oss/aliyun_v4_request");
  // The text holds only the hash of the canonical request. Checking it first tells a wrong request
  // text from a wrong HMAC.
  expect(text).toContain("c46d96390bdbc2d739ac9363293ae9d710b14e48081fcb22cd8ad54b63136eca");
  const key = Uint8Array.from(
    Buffer.from("3543b7686e65eda71e5e5ca19d548d78423c37e8ddba4dc9d83f90228b457c76", "hex"),
  );
  expect(hex(await hmac("SHA-256", key, text))).toBe(
    "053edbf550ebd239b32a9cdfd93b0b2b3f2d223083aa61f75e9ac16856d61f23",
  );
});

it("signs the documented V1 example", async () => {
  // Without "x-oss-date", the text must fall back to the header "date".
  const text = textToSignV1({
    method: "PUT",
    bucket: "oss-example",
    key: "nelson",
    query: {},
    headers: {
      "content-md5": "ODBGOERFMDMzQTczRUY3NUE3NzA5QzdFNUYzMDQxNEM=",
      "content-type": "text/html",
      date: "Thu, 17 Nov 2005 18:49:58 GMT",
      "x-oss-magic": "abracadabra",
      "x-oss-meta-author": "foo@bar.com",
    },
  });
  const key = new TextEncoder().encode("OtxrzxIsfpFjA7SwPzILwy8Bw21TLhquhboDYROV");
  const signature = await hmac("SHA-1", key, text);
  // V1 signatures are written in base64, those of V4 in hex.
  expect(Buffer.from(signature).toString("base64")).toBe("26NBxoKdsyly4EDv6inkoDft/yA=");
});
