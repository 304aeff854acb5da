/*
 * Checks against a test server how `Bloggers` sets `followsSomebody` while its `people` list stays
 * empty.
 */
import { beforeEach, expect, it } from "vitest";
import { SAMPLE_PEOPLE } from "../../../../server/sample/people";
import { follows } from "../../../api/follow";
import { getFollowingList } from "../../../api/peopleLists";
import { useTestServer } from "../../../api/testServer";
import { Bloggers } from "./Bloggers";

const server = useTestServer({ samples: "people" });
const event = { eventName: "follow" } as const;

beforeEach(() => server.signIn(0));

it("tells a person who follows nobody from one who follows only people without posts", async () => {
  const bloggers = new Bloggers();
  // The server signs in a person who already follows others, so these are unfollowed first.
  for (const { id } of (await getFollowingList(1)).items) await follows.set(id, false, event);
  await bloggers.show();
  expect(bloggers).toMatchObject({ people: [], followsSomebody: false });

  // `people` stays empty after this follow, so only the second request, for the following list,
  // can turn the flag to true.
  await follows.set(SAMPLE_PEOPLE[1].id, true, event);
  await bloggers.refresh();
  expect(bloggers).toMatchObject({ people: [], followsSomebody: true });
});
