/*
 * Checks profile edits, sharing and the privacy of profiles against a test server with sample
 * people. Each test starts with a fresh sign-in, changes something through the account calls, and
 * reads the result back or expects the server's refusal text.
 */
import { beforeEach, expect, it } from "vitest";
import { postUserInfoChange, postUserUpdateInfo, share, sharePost } from "./account";
import { environment } from "./environment";
import { session } from "./Session";
import { useTestServer } from "./testServer";
import { getAvailableQuotaPoints } from "./getAvailableQuotaPoints";
import { getUserInfoAll } from "./users";

const server = useTestServer({ samples: "people" });
// Vitest runs a function returned from this hook as cleanup, so `void` drops whatever `signIn`
// gives. Signing in before each test matters because one of them logs out.
beforeEach(async () => void (await server.signIn()));

it("changes the profile, and only what was given", async () => {
  const before = await getUserInfoAll();
  const avatarUrl = `${environment.apiRootUrl}/media/art/new.svg`;
  await postUserInfoChange({ avatarUrl });
  // An empty bio clears the signature, while the name, which neither call mentions, must stay as
  // it was.
  await postUserUpdateInfo({ bio: "", region: "浙江" });
  expect(await getUserInfoAll()).toEqual({
    ...before,
    avatarUrl,
    bio: "",
    region: "浙江",
  });
});

it("counts the characters of a signature as its writer does", async () => {
  // Each family is one character to its writer but 8 UTF-16 units, so this text has a `length` of
  // 1600 and still counts as 200. One more character is refused below.
  const bio = "👩‍👩‍👧".repeat(200);
  await postUserUpdateInfo({ bio });
  expect((await getUserInfoAll()).bio).toBe(bio);
  await expect(postUserUpdateInfo({ bio: `${bio}海` })).rejects.toThrow("签名过长");
});

it("takes a new name of as many characters as it says, once in seven days", async () => {
  // 33 families are one character above the limit of 32.
  await expect(postUserInfoChange({ name: "👨‍👩‍👧‍👦".repeat(33) })).rejects.toThrow("2-32字符");
  await postUserInfoChange({ name: " 晚晴 " });
  // The name was stored without its spaces, so this call repeats the current name and does not
  // count as a second change. It also shows that a picture path without a host is accepted.
  await postUserInfoChange({ name: "晚晴", avatarUrl: "/media/art/new.svg" });
  await expect(postUserInfoChange({ name: "晴晚" })).rejects.toThrow("7天内仅可修改一次名字");
  expect((await getUserInfoAll()).name).toBe("晚晴");
});

it.each([
  ["a name too short", { name: "晴" }, "请设置2-32字符"],
  ["a name with a slash", { name: "晚/晴" }, "请设置2-32字符"],
  ["another host's picture", { avatarUrl: "https://nimbo.test/a.png" }, "图片地址无效"],
  ["another host's picture without a scheme", { avatarUrl: "//nimbo.test/a.png" }, "图片地址无效"],
])("refuses %s", async (_, changes, text) => {
  await expect(postUserInfoChange(changes)).rejects.toThrow(text);
});

it("shows a stranger neither phone nor points", async () => {
  const { id, phone } = await getUserInfoAll();
  expect(phone).toBe(session.currentUser?.phone);
  expect(await getAvailableQuotaPoints()).toBeGreaterThanOrEqual(0);
  await session.logout();
  // The id is passed because nobody is signed in any more.
  expect((await getUserInfoAll(id)).phone).toBeUndefined();
  await expect(getUserInfoAll("nobody")).rejects.toThrow("该用户不存在");
  await expect(getAvailableQuotaPoints()).rejects.toThrow("请先登录");
});

it("marks a shared link with who shares it", async () => {
  const mark = await share("7", "post");
  // "post" is sent as the number 1 and comes back as the text "1".
  expect(mark).toMatchObject({ userId: session.currentUser?.id, shareId: "7", shareType: "1" });
  expect(mark.userCode).toMatch(/^\w{8}$/);
  await expect(sharePost("", { eventName: "share" })).rejects.toThrow("请填写完整");
});
