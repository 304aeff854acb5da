import { expect, it } from "vitest";
import { createServer } from "../createServer";
import { SAMPLE_PEOPLE } from "../sample/people";
import { testClient } from "../testClient";

it("counts the caller's own unread notices by kind", async () => {
  const app = createServer();
  const client = testClient(app);
  const login = async (phone: string) =>
    (await client.post("/api/v2/login/phone", { phone, sms_code: await client.smsCode(phone) }))
      .data;
  const home = async (token: string) =>
    (await client.post("/api/v1/user/message/home", {}, token)).data;

  const sample = await home(await login(SAMPLE_PEOPLE[0].phone));
  expect(sample).toMatchObject({ system: 1, user_follow: 2, post_like: 0 });
  const newcomer = await home(await login("13900001234"));
  expect(newcomer).toMatchObject({ system: 1, user_follow: 0 });
  await app.close();
});
