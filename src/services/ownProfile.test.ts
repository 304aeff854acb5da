import { beforeEach, expect, it } from "vitest";
import { SAMPLE_PEOPLE } from "../../server/sample/people";
import { updateFollowStatus } from "../api/follow";
import { useTestServer } from "../api/testServer";
import { getUserInfoAll } from "../api/users";
import { ownProfile } from "./ownProfile";

const server = useTestServer({ samples: "people" });
beforeEach(async () => void (await server.signIn(0)));

it("shows a change at once, also on what was loaded before it", async () => {
  await ownProfile.refresh();
  const post = { id: "1", author: await getUserInfoAll() };

  await ownProfile.change({ name: "晚晴" });
  expect(ownProfile.signed(post).author).toMatchObject({ name: "晚晴", bio: post.author.bio });
  expect(await getUserInfoAll()).toMatchObject({ name: "晚晴", avatarUrl: post.author.avatarUrl });
});

it("keeps the change when an answer from before it comes late", async () => {
  await server.fail({ path: "/api/v1/user/info/all", delay_ms: 100, times: 1 });
  const late = ownProfile.refresh();
  await ownProfile.change({ bio: "海边" });
  await late;
  expect(ownProfile.current?.bio).toBe("海边");
});

it("counts whom the person follows at once, and as the server does", async () => {
  await ownProfile.refresh();
  const { followingCount } = ownProfile.current!;
  const late = ownProfile.refresh();
  await updateFollowStatus(SAMPLE_PEOPLE[5].id, true, { eventName: "follow" });
  await late;
  expect(ownProfile.current?.followingCount).toBe(followingCount + 1);
  await ownProfile.refresh();
  expect(ownProfile.current?.followingCount).toBe(followingCount + 1);
});

it("never gives one person the profile of another", async () => {
  await ownProfile.refresh();
  await server.fail({ path: "/api/v1/user/info/all", delay_ms: 100, times: 1 });
  const late = ownProfile.refresh();
  await server.signIn(1);
  expect(ownProfile.current).toBeUndefined();
  await late;
  expect(ownProfile.current).toBeUndefined();
  await ownProfile.refresh();
  expect(ownProfile.current?.name).toBe("陈屿");
});
