import { expect, it } from "vitest";
import { RecordReader } from "../../kernel/RecordReader";
import { readPost } from "../../posts/Post";
import { introducePeople } from "./introducePeople";

const person = (id: string, name = "", bio = "") => ({ id, name, bio, avatarUrl: "" });
const post = (user_id: string, title: string, description: string) =>
  readPost(new RecordReader({ post_id: title, user_id, title, description }));

it("names each found person once, with their own words or those of their first post", () => {
  const people = [
    person("1", "林", "看\n海"),
    person("2", "陈"),
    person("1"),
    person(""),
    person("3"),
  ];
  const items = [
    post("1", "湖", "水很静"),
    post("2", " 山里   的雨 ", " \n"),
    post("2", "后来", "晴"),
  ];
  expect(introducePeople({ people, items, hasMore: false })).toEqual([
    person("1", "林", "看 海"),
    person("2", "陈", "山里 的雨"),
    person("3", "3"),
  ]);
});
