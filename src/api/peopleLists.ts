/*
 * Fetches lists of people: those followed, the followers and two kinds of recommendations. All of
 * them go through one function that sends the request, reads each record, and reports the follow
 * states it finds to the shared store. Records come in many shapes, with the person nested under
 * various names or mixed with the tie itself, so most of the care goes into keeping the person's
 * id and the tie's id apart.
 */
import { type Page, pageOfSize } from "../kernel/PagedList";
import { readList, RecordReader } from "../kernel/RecordReader";
import { askTwice } from "./askTwice";
import { askForFollows } from "./follow";
import { anyItemsIn, itemsIn } from "./itemsIn";
import { type Person, readPerson, tieIn } from "./Person";
import { perform, request } from "./request";

export interface FollowUser extends Person {
  /** The name that the signed-in person gave this user; empty if there is none. */
  readonly remarkName: string;
  /**
   * False also when the record says nothing about it.
   */
  readonly isMutual: boolean;
  /** The id that `updateFollowedRemarkName` needs. */
  readonly tieId: string;
}

export interface PeoplePage extends Page<FollowUser> {
  readonly total: number | undefined;
}

/**
 * Used for the page calculation too when a request names no size.
 */
const PAGE_SIZE = 20;
/** Where the record of a tie between two people may hold the one who is listed. */
const PEOPLE = [
  "user",
  "user_info",
  "be_user",
  "be_user_info",
  "followed_user",
  "followed_user_info",
  "follow_user",
  "follow_user_info",
  "follower_user",
  "follower_user_info",
  "fan_user",
  "fan_user_info",
  "target_user",
  "to_user",
  "from_user",
];

export function getFollowingList(page: number): Promise<PeoplePage> {
  // Everybody in this list is followed, so that is set here whatever the record says. Followers
  // keep the state that was read, as they needn't be followed back.
  return fetchRelated(1, page, (record) => ({ ...readFollowUser(record), isFollowed: true }));
}

export function getFollowerList(page: number): Promise<PeoplePage> {
  return fetchRelated(2, page);
}

export function getFollowedRecommendList(page: number, size = PAGE_SIZE): Promise<PeoplePage> {
  return fetchPeople("/api/v1/user/followed/recommend/list", { page, size });
}

export async function getRecommendedBloggerList(): Promise<readonly FollowUser[]> {
  return (await fetchPeople("/api/v1/user/followed/post/user/list", {})).items;
}

export async function updateFollowedRemarkName(tieId: string, name: string): Promise<void> {
  const body = { id: tieId, be_user_name: name.trim() };
  // Setting the same name again changes nothing more, so the request can be repeated.
  await askTwice(() => perform("POST", "/api/v1/user/followed/update/name", { body }));
}

/**
 * Type 1 asks for the people whom the user follows, type 2 for the followers.
 */
function fetchRelated(type: 1 | 2, page: number, read = readFollowUser): Promise<PeoplePage> {
  const body = { type, page, size: PAGE_SIZE, order_by: "created_at desc" };
  return fetchPeople("/api/v1/user/followed/list", body, read, anyItemsIn);
}

async function fetchPeople(
  path: string,
  body: { page?: number; size?: number },
  read = readFollowUser,
  listIn = itemsIn,
): Promise<PeoplePage> {
  // Has to come before the request, as the follow states in the reply belong to the moment of
  // asking.
  const learnFollows = askForFollows();
  const reply = await request("POST", path, { body });
  // Whether more people follow is judged by the page's size; the total is only passed along.
  const page = pageOfSize(readList(listIn(reply), read), body.size ?? PAGE_SIZE);
  learnFollows(page.items);
  return { ...page, total: new RecordReader(reply).optionalInteger("total", "total_count") };
}

function readFollowUser(record: RecordReader): FollowUser {
  // The record's own id is that of the tie, and only rarely the person's.
  const tie = new RecordReader({ ...record.source, id: undefined });
  // The nested person's fields come first and the tie's fill the gaps. With the tie's id blanked,
  // a person without an id can't silently take it over.
  const merged = record.inner(...PEOPLE).or(tie);
  const person = readPerson(merged);
  // The record's id serves only if no other was found. `{ id: 5, user: { id: 8 } }` gives the
  // person 8 and the tie 5, while a flat record with just `id: 5` gives 5 for both.
  const id = person.id || record.text("id");
  return {
    ...person,
    id,
    tieId: record.filledText("id") ?? id,
    remarkName: merged.text("remark_name", "remark", "note_name", "alias"),
    isMutual: tieIn(merged, "is_follow_each", "mutual_follow", "mutual", "is_mutual") ?? false,
  };
}
