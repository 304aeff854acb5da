/*
 * Feeds raw records to `readPost` and compares the posts that come out, then checks the helpers
 * that choose a cover and an address to play. Each record passes through `read`, which supplies an
 * id, so a case names only the fields that matter to it.
 */
import { expect, it, onTestFinished, test, vi } from "vitest";
import { RecordReader } from "../kernel/RecordReader";
import { coverOf, playbackUrl, type Post, readPost } from "./Post";

/**
 * The record is spread last, so a case can replace the id, as `{ post_id: 8 }` does below. Without
 * an id `readPost` throws.
 */
const read = (record: object): Post => readPost(new RecordReader({ post_id: 7, ...record }));

const VIDEO = { content_type: "VIDEO" };
/**
 * The cover is set so that the cases can show it comes first in `imageUrls`, and that a second "c"
 * in a list is dropped.
 */
const PICTURES = { content_type: "IMAGE_SET", cover_url: "c" };

// Some rows rest on rules that are easy to miss. `is_ai` counts the other way round: 0 means made
// by AI. A media item without a type is taken for what its post is made of, so "n" is a picture in
// a set, while "v.mp4" is the video of a `VIDEO`. A plain text in `video_url` is a video's address
// and gives no picture, but a list there, even one written as JSON, gives pictures.
test.each<[string, object, Partial<Post>]>([
  ["numbers as texts", { like_count: "12", is_ai: "0" }, { id: "7", likes: 12, isMadeByAi: true }],
  ["an unknown type", { content_type: "HOLOGRAM" }, { contentType: "IMAGE" }],
  ["an old name of the author", { userInfo: { id: 3 } }, { userId: "3" }],
  [
    "a comment without an id",
    { comment_info: { content: "好" } },
    { highlightedComment: expect.objectContaining({ id: "", content: "好" }) },
  ],
  ["an empty comment", { comment_info: { like_count: 3 } }, { highlightedComment: undefined }],
  ["tags as records and as texts", { tags: [{ name: "海" }, "山", 5] }, { tags: ["海", "山"] }],
  ["a summary as text", { ai_prompt_summary: '{"a":1}' }, { aiPromptSummary: { a: 1 } }],
  [
    "marks in a list",
    { interactions: [{ action_type: "LIKE", is_active: 1 }, { action_type: "FAVORITE" }] },
    { isLiked: true, isFavorited: false },
  ],
  [
    "a mark of its own before those in a list",
    { is_liked: false, interactions: [{ action_type: "LIKE", is_active: true }] },
    { isLiked: false },
  ],
  ["a list of pictures", { ...PICTURES, video_url: ["a", "c"] }, { imageUrls: ["c", "a"] }],
  [
    "a list as JSON with empty places",
    { ...PICTURES, video_url: '["a", null, "", " b "]' },
    { imageUrls: ["c", "a", "b"] },
  ],
  ["no picture from a video's address", { video_url: "v.mp4" }, { imageUrls: [] }],
  [
    "pictures in all their places",
    {
      ...PICTURES,
      media_items: [
        { type: "IMAGE", media_url: "m" },
        { media_url: "n" },
        { media_url: " " },
        { type: "VIDEO", media_url: "v" },
      ],
      video_url: ["a"],
    },
    { imageUrls: ["c", "m", "n", "a"], itemUrls: ["m", "n"] },
  ],
  [
    "a video among its media",
    { ...VIDEO, media_items: [{ type: "IMAGE", media_url: "m" }, { media_url: "v.mp4" }] },
    { videoUrl: "v.mp4" },
  ],
  [
    "a video that is a file and a playlist",
    { ...VIDEO, video_url: "v.mp4", video_hls_url: "v.m3u8" },
    { videoUrl: "v.mp4", videoHlsUrl: "v.m3u8", imageUrls: [] },
  ],
  ["a video in a list", { ...VIDEO, video_url: '["v.mp4"]' }, { videoUrl: "v.mp4" }],
  [
    "an author without an id",
    { user_info: { name: "林" } },
    { author: expect.objectContaining({ name: "林" }) },
  ],
])("reads %s", (_, record, expected) => {
  // Fields that a row doesn't name are ignored, but a list has to match whole and in order.
  expect(read(record)).toMatchObject(expected);
});

// Each row lacks the source that the row before it used, which shows the order of choice. The last
// has no content type, so it is read as `IMAGE` and its list as pictures.
test.each<[string, object, string]>([
  ["its cover", { ...VIDEO, cover_url: " c ", home_video_url: "h" }, "c"],
  ["a frame of the video", { ...VIDEO, home_video_url: "h" }, "h"],
  ["its first picture", { video_url: ["a"] }, "a"],
])("is shown by %s", (_, record, cover) => {
  expect(coverOf(read(record))).toBe(cover);
});

// `placeholderCover` gets nothing but the id, so reading a post again gives the same drawing, and
// id 8 gives another.
it("draws the same cover for the same post that has none", () => {
  const cover = coverOf(read({}));
  expect(cover).toMatch(/^data:image\/svg/);
  expect(coverOf(read({}))).toBe(cover);
  expect(coverOf(read({ post_id: 8 }))).not.toBe(cover);
});

it("plays a playlist before a file", () => {
  // Both addresses are filled, so only the order within `playbackUrl` decides.
  const both = read({ ...VIDEO, video_url: "v.mp4", video_hls_url: "v.m3u8" });
  expect(playbackUrl(both)).toBe("v.m3u8");
});

it("takes the time of publishing from the post's age rather than its dates, in case the phone's clock is wrong", () => {
  vi.useFakeTimers({ now: 100_000 });
  // Registered before the checks, so the real clock returns even if one of them fails.
  onTestFinished(() => void vi.useRealTimers());
  const published_at = "2024-03-07T12:00:00Z";
  // The clock stands at 100,000 ms and the post is 60 s old: 100,000 − 60 × 1000 = 40,000. The
  // date in the record is passed over.
  expect(read({ published_at, second_diff: 60 }).publishedAt).toEqual(new Date(40_000));
  // Without an age, the record's own date is used.
  expect(read({ published_at }).publishedAt).toEqual(new Date(published_at));
});
