/*
 * Checks which posts `withdrawPost` deletes when it has to find the sent post by its trace. A row
 * may first publish a post, then withdraws with times relative to now, and finally counts the
 * posts left under its title.
 */
import { beforeAll, expect, it } from "vitest";
import { environment } from "../../api/environment";
import { decided } from "../../api/testDecision";
import { useTestServer } from "../../api/testServer";
import { getOwnPosts } from "../calls/works";
import { createPost, PUBLISH_SCOPE } from "./createPost";
import { withdrawPost } from "./withdrawPost";

const server = useTestServer({ samples: "people", hasOwnCalls: false });
const MINUTE = 60_000;
const fileUrl = (name: string) => `${environment.apiRootUrl}/media/covers/${name}.webp`;
beforeAll(() => server.signIn());

// The times are whole minutes, far beyond the 3-second slack. With `since` at 1, the post just
// created is too old to match. With `until` at -1, it is too new, so it is spared and nothing is
// certain.
it.each([
  ["has arrived", "same", { since: 0 }, { isCertain: true, left: 0 }],
  ["may still arrive", undefined, { since: 0 }, { isCertain: false, left: 0 }],
  ["was refused", undefined, { since: 0, until: 0 }, { isCertain: true, left: 0 }],
  ["shares its title with another", "other", { since: 0 }, { isCertain: false, left: 1 }],
  ["was published before as well", "same", { since: 1 }, { isCertain: false, left: 1 }],
  ["was published anew since", "same", { since: -2, until: -1 }, { isCertain: false, left: 1 }],
] as const)(
  "deletes only the sent post, and tells whether that is certain, if the post %s",
  async (...row) => {
    const [name, file, minutes, outcome] = row;
    // The first 20 characters still differ between the rows, so that no row matches or counts
    // another row's post.
    const title = name.slice(0, 20);
    const post = { title, description: "雨", scope: PUBLISH_SCOPE.circle, isAi: 1 } as const;
    if (file)
      await createPost(
        { ...post, contentType: "IMAGE_SET", mediaUrls: [fileUrl(file)] },
        { once: decided(name) },
      );

    const isCertain = await withdrawPost(name, {
      title,
      fileUrl: fileUrl("same"),
      since: Date.now() + minutes.since * MINUTE,
      until: "until" in minutes ? Date.now() + minutes.until * MINUTE : undefined,
    });
    const left = (await getOwnPosts(1)).items.filter((each) => each.title === title).length;
    expect({ isCertain, left }).toEqual(outcome);
  },
);
