/*
 * Searches posts and people by keyword in one request and returns both with the paging state. The
 * reply is read into typed lists, which also go to the shared stores of marks and follows.
 * Reported posts are dropped last, from the returned items only.
 */
import { askForFollows } from "../../api/follow";
import { type Person, readPerson } from "../../api/Person";
import { request } from "../../api/request";
import { type Page, pageOfTotal } from "../../kernel/PagedList";
import { RecordReader } from "../../kernel/RecordReader";
import { SCOPES, type FeedName } from "./streamCall";
import { askForMarks } from "../marks/askForMarks";
import { type Post, readPost } from "../Post";
import { withoutReported } from "../reportedPosts";

export type SearchTab = "video" | "user" | "image_text" | "image_set";

export interface FoundPerson extends Person {
  readonly fansCount?: number | undefined;
}

export interface SearchResult extends Page<Post> {
  readonly people: readonly FoundPerson[];
}

interface Wanted {
  keyword: string;
  where: FeedName;
  tabs: readonly SearchTab[];
  size?: number;
}

export async function searchPostsNew(
  { keyword, where, tabs, size = 20 }: Wanted,
  page: number,
): Promise<SearchResult> {
  // The keyword is trimmed here, so " cat " is sent as "cat". An empty keyword isn't rejected.
  const body = {
    keyword: keyword.trim(),
    type_list: SCOPES[where],
    page,
    size,
    tab_type_list: tabs,
    order_by: "p.view_count desc",
  };
  // Both functions are obtained before the request starts and are called once its reply has been
  // read.
  const [learnMarks, learnFollows] = [askForMarks(), askForFollows()];
  const reply = new RecordReader(
    await request("POST", "/api/v1/newPost/search/list/new", { body }),
  );
  const total = reply.optionalInteger("total_count");
  const posts = reply.list("items", readPost);
  const people = reply.list("user_info_list", readFoundPerson);
  learnMarks(posts);
  learnFollows(people);
  // Works on the posts as the server sent them. If 3 of 20 are reported, paging still counts 20,
  // though 17 are returned.
  const { hasMore } = pageOfTotal(posts, { page, size, total });
  return { items: withoutReported(posts), hasMore, people };
}

function readFoundPerson(record: RecordReader): FoundPerson {
  // The -1 stands for a missing count and becomes undefined below, as does a negative one. A real
  // 0 stays 0.
  const fansCount =
    record.optionalInteger("followed_be_user_count", "fans_count", "follower_count") ?? -1;
  return { ...readPerson(record), fansCount: fansCount >= 0 ? fansCount : undefined };
}
