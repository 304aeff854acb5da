/*
 * Checks how the editor's first post is derived from the loosely shaped content of a visit, and
 * that a post survives being stored as a draft. Most tests go through begin, which gives no draft.
 * The last one sends a finished post through draftOf, JSON and postIn instead.
 */
import { expect, test } from "vitest";
import { draftOf, postIn } from "../../../posts/publish/draftOf";
import type { PublishItem } from "../../../posts/publish/PublishRequest";
import { openingPost } from "./openingPost";

/**
 * With a draft, openingPost would return the draft's post and ignore the content, so none is
 * passed.
 */
const begin = (originalContent: Record<string, unknown>, isSimilarPost = false) =>
  openingPost({ originalContent, isSimilarPost }, undefined);

// The rows stand for a list, text with commas, a bare number and no tags at all. In "a, ,b" the
// middle part trims to nothing and is dropped.
test.each([
  [{ tag_id_list: ["1", " 2 ", ""] }, ["1", "2"]],
  [{ tag_id: "a, ,b" }, ["a", "b"]],
  [{ tagId: 7 }, ["7"]],
  [{}, []],
])("finds the tags in %o", (content, tagIds) => expect(begin(content).tagIds).toEqual(tagIds));

test("finds the campaign's id under an old misspelt name", () => {
  expect(begin({ tagetId: " 42 " }).targetId).toBe("42");
});

test("takes all pictures, but only the first video, with its cover", () => {
  const images = ["https://a/1.jpg", "", "/documents/2.jpg"];
  const videos = ["https://a/1.mp4", "https://a/2.mp4"];
  const { items } = begin({ images, videos, cover_url: "https://a/c.jpg" });
  // The ids are random, so only their type is checked. The items also carry isGenerated: undefined
  // here, which toEqual ignores.
  expect(items).toEqual([
    { id: expect.any(String), kind: "image", url: "https://a/1.jpg" },
    { id: expect.any(String), kind: "image", path: "/documents/2.jpg" },
    { id: expect.any(String), kind: "video", url: "https://a/1.mp4", cover: "https://a/c.jpg" },
  ]);
});

test("shares the parameters of a generated work, but neither portraits nor paths on the phone", () => {
  // Each private value is caught in its own way: referenceImage by its name, the path by its
  // beginning /documents/, and the nested source by its beginning data:. The role beside that
  // source stays. The empty prompt is filled from the style description.
  const generationParams = {
    style_description: "水墨",
    prompt: "",
    seed: 3,
    referenceImage: "iVBORw0KGgo",
    original_image_path: "/documents/me.jpg",
    images: [{ source: "data:image/png;base64,iVBO", role: "first_frame" }],
  };
  const { aiPromptSummary } = begin({ generationParams, generationType: "ai_photo" }, true);
  expect(aiPromptSummary).toEqual({
    style_description: "水墨",
    prompt: "水墨",
    seed: 3,
    images: [{ role: "first_frame" }],
  });
});

test("restores the whole post from a draft", () => {
  const items: PublishItem[] = [
    { id: "1", kind: "image", path: "/documents/1.jpg" },
    { id: "2", kind: "image", url: "https://a/2.jpg", isGenerated: true },
    { id: "3", kind: "video", url: "https://a/3.mp4", cover: "/documents/c.png" },
    { id: "4", kind: "image", path: "/documents/4.jpg", url: "https://a/4.jpg" },
    { id: "5", kind: "video", path: "/documents/5.mp4", hasFailed: true },
  ];
  const post = {
    ...begin({ targetid: "9", tag_id: "1,2", generationParams: { prompt: "海" } }, true),
    items,
    isAi: 0,
    scope: 2,
  } as const;
  // JSON drops properties that are undefined, so the post must come back whole without them.
  const stored = JSON.parse(JSON.stringify(draftOf(post)));
  expect(postIn(stored)).toEqual(post);
  // If a draft doesn't say whether the post goes to the home feed, it does.
  expect(postIn({ publish_to_circle: false }).scope).toBe(1);
});
