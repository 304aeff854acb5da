/*
 * Checks what `maskSecrets` and `maskedJson` replace with "***", and what they have to leave
 * readable.
 */
import { expect, it } from "vitest";
import { maskedJson, maskSecrets } from "./maskSecrets";

// Each row has a text and its expected result. Some guard against masking too much: "max_tokens"
// keeps its 150, and a sentence under "sign" stays, while the 32 characters of a payment's sign
// are replaced.
it.each([
  ["Authorization: Bearer abc.def", "Authorization: ***"],
  ['{"app_secret":"a\\"b","app_id":"x"}', '{"app_secret":***,"app_id":"x"}'],
  [String.raw`"{\"token\":\"a\\\"b\",\"id\":1}"`, String.raw`"{\"token\":***,\"id\":1}"`],
  ['{"token":"cut sho', '{"token":***'],
  ["{ password: 'geheim', phone: 1 }", "{ password: ***, phone: 1 }"],
  [
    "https://cdn.test/a.png?Signature=a%2Fb&w=3&x-oss-security-token=c",
    "https://cdn.test/a.png?Signature=***&w=3&x-oss-security-token=***",
  ],
  ["got eyJhbGciOiJIUzI1NiJ9.eyJzdWIiOiIxIn0.c2ln for 1", "got *** for 1"],
  ['{"sms_code":"123456","max_tokens":150}', '{"sms_code":***,"max_tokens":150}'],
  [`{"sign":"${"C380BEC2".repeat(4)}"}`, '{"sign":"***"}'],
  ['{"sign":"写故事的人 https://lan.test/1"}', '{"sign":"写故事的人 https://lan.test/1"}'],
  ["at sign (main.js:3:5) token missing", "at sign (main.js:3:5) token missing"],
])("masks %s", (text, masked) => expect(maskSecrets(text)).toBe(masked));

// "sign" isn't a secret name in itself, so the value decides, and `maskedJson` has to look at both
// together.
it("masks a payment's sign in a record, but not a person's", () => {
  const payment = { sign: "C380BEC2".repeat(4) };
  const person = { sign: "写故事的人" };
  expect(JSON.parse(maskedJson({ payment, person }))).toEqual({ payment: { sign: "***" }, person });
});

// A name may only start where no letter comes before it. A search that began anew at each of the
// million letters would take time that grows with the square of the length.
it("isn't held up by a long run of letters", () => {
  const picture = "a".repeat(1_000_000);
  expect(maskSecrets(picture)).toBe(picture);
});
