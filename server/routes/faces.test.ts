/*
 * Uploads forms to a sample person's new face and checks which bytes are stored and which forms
 * are refused.
 */
import { expect, it } from "vitest";
import { createServer } from "../createServer";
import { SAMPLE_PASSWORD, SAMPLE_PEOPLE } from "../sample/people";
import { testClient } from "../testClient";

it("takes the photos of a form, but no form with thousands of parts", async () => {
  const app = createServer({ samples: "people" });
  const client = testClient(app);
  const login = { phone: SAMPLE_PEOPLE[0]!.phone, password: SAMPLE_PASSWORD };
  const { data: token } = await client.post("/api/v2/login/password", login);
  const { id } = await client.post("/api/v1/faces", { name: "晚晴" }, token);
  // `boundary` alters just the header; the parts themselves are always divided by "--edge".
  const send = (count: number, boundary = "edge") => {
    const head = 'Content-Disposition: form-data; name="files"; filename="1.gif"';
    // The content has a blank line of its own, like the one that ends a part's head, so a parser
    // that looked for heads inside files would cut it wrongly.
    const parts = Array.from(
      { length: count },
      (_, i) => `--edge\r\n${head}\r\n\r\nGIF89a\r\n\r\n${i}`,
    );
    return app.inject({
      method: "POST",
      url: `/api/v1/faces/${id}/images`,
      headers: {
        authorization: `Bearer ${token}`,
        "content-type": `multipart/form-data; boundary=${boundary}`,
      },
      payload: [...parts, "--edge--\r\n"].join("\r\n"),
    });
  };
  const [first, second] = (await send(2)).json().uploaded_urls;
  expect((await app.inject(new URL(first).pathname)).body).toBe("GIF89a\r\n\r\n0");
  expect((await app.inject(new URL(second).pathname)).body).toBe("GIF89a\r\n\r\n1");
  // About 9 MB, which is below the body limit, so it is the number of parts that gets the form
  // refused.
  expect((await send(100_000)).json()).toMatchObject({ error: "flawed_request" });
  // One character more than the longest boundary allowed.
  expect((await send(1, "a".repeat(71))).json()).toMatchObject({ error: "flawed_request" });
  await app.close();
});
