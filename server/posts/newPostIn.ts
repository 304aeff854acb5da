/*
 * Turns the fields of a publish request into a `NewPost`, or throws at the first flaw, so a caller
 * never gets a half-checked post. The media are read first, because a video's address can supply a
 * missing cover. The texts and settings follow once cover and media have passed.
 */
import { randomUUID } from "node:crypto";
import type { Fields } from "../Fields";
import { coverOf } from "../media/coverOf";
import { flawed, Refusal } from "../Refusal";
import { checkImageUrls } from "../media/checkImageUrls";
import { countCharacters } from "./countCharacters";
import { type NewPost, OPEN_SCOPES } from "./Post";
import { withoutAddresses } from "./words";

const LONGEST_URL = 2000;
/**
 * The cover is one of these, so an IMAGE_SET may list at most 8 more in `video_url`.
 */
export const MOST_PICTURES = 9;
const MOST_URLS = 20;
/** The longest texts, in characters. The app's editors allow no more. */
const LONGEST_TITLE = 100;
const LONGEST_TEXT = 1000;
const LONGEST_ARTICLE = 20_000;
/** The most UTF-16 units for each character that is allowed: some characters take many, and spaces are free. */
const UNITS = 20;
/** The most UTF-16 units in all, since a feed sends whole articles. */
const MOST_UNITS = 100_000;
/** Also matches "https%3A%2F%2F…". */
const ADDRESS = /(https?:\/\/|\/media\/)[\w\-.~:/?#@!$&()*+,;=%]*|https?%3A%2F%2F[\w\-.~%]*/gi;

export function newPostIn(body: Fields, authorId: string): NewPost {
  const contentType = body.oneOf("content_type", ["VIDEO", "IMAGE_SET", "IMAGE_TEXT"]);
  const isArticle = contentType === "IMAGE_TEXT";
  const mediaUrls = mediaIn(body);
  const video = contentType === "VIDEO" ? mediaUrls[0] : undefined;
  // `||` rather than `??`, so that an empty `cover_url` also falls back to the video's cover.
  // Articles and picture sets have no fallback.
  const coverUrl = body.optionalText("cover_url", LONGEST_URL) || (video ? coverFor(video) : "");
  // A video needs its address even if it brings a cover. A picture set may have an empty list, as
  // its cover is already a picture.
  if (!coverUrl || (contentType === "VIDEO" && !video))
    throw new Refusal(400, isArticle ? "缺少封面" : "请上传图片或视频");
  // The cover counts as a picture too.
  if (contentType === "IMAGE_SET" && mediaUrls.length >= MOST_PICTURES)
    throw new Refusal(400, `最多发布${MOST_PICTURES}张图片`);
  checkImageUrls([coverUrl, ...mediaUrls]);

  return {
    authorId,
    contentType,
    coverUrl,
    mediaUrls,
    title: textIn(body, "title", "标题", LONGEST_TITLE),
    description: textIn(body, "description", "内容", isArticle ? LONGEST_ARTICLE : LONGEST_TEXT),
    scope: body.oneOf("type", OPEN_SCOPES),
    adcode: adcodeIn(body),
    region: body.optionalText("user_ip_address", 50) ?? "",
    isAi: body.optionalInteger("is_ai", { min: 0, max: 1 }),
    aiPromptSummary: summaryIn(body),
  };
}

function coverFor(videoUrl: string): string {
  // The random id gives each video for which `coverOf` finds nothing a cover address of its own.
  return coverOf(videoUrl) ?? `/media/art/cover-${randomUUID()}.svg?w=720&h=1280`;
}

function mediaIn(body: Fields): string[] {
  // The field may hold one address or a list. This first reading only tells which, and its limit
  // has room for a full list: 20 × 2000 units.
  if (typeof body.json("video_url", MOST_URLS * LONGEST_URL) !== "string")
    return body.texts("video_url", { count: MOST_URLS, length: LONGEST_URL });
  const url = body.optionalText("video_url", LONGEST_URL);
  return url ? [url] : [];
}

function textIn(body: Fields, name: string, calledName: string, longest: number): string {
  // This limit on raw length comes before the exact count. A title may have 100 × 20 = 2000 units;
  // an article would get 400,000, so `MOST_UNITS` cuts that to 100,000.
  const text = (body.optionalText(name, Math.min(longest * UNITS, MOST_UNITS)) ?? "").trim();
  if (!text) throw new Refusal(400, `请输入帖子${calledName}`);
  // Titles are short lines, whose spaces count.
  const counted = name === "title" ? text : withoutAddresses(text).replace(/\s/g, "");
  if (countCharacters(counted) > longest)
    throw new Refusal(400, `帖子${calledName}不能超过${longest}个字`);
  // Addresses and spaces are left out only for counting; the post keeps its whole trimmed text.
  return text;
}

function adcodeIn(body: Fields): string | undefined {
  const adcode = body.optionalText("adcode", 6);
  if (adcode && !/^\d{6}$/.test(adcode)) throw flawed("no city: adcode");
  return adcode || undefined;
}

function summaryIn(body: Fields): Record<string, unknown> {
  const summary = body.json("ai_prompt_summary", 20_000);
  // `typeof` also says "object" for null and lists, so both are ruled out by hand. Whatever isn't
  // a record becomes `{}`.
  const isRecord = typeof summary === "object" && summary !== null && !Array.isArray(summary);
  return isRecord ? withoutFiles(summary) : {};
}

/** Removes addresses from a post's AI settings, as everybody can read these settings. */
export function withoutFiles(recipe: object): Record<string, unknown> {
  // The reviver sees inner values first, so strings are done before the list that holds them. A
  // string with nothing left becomes undefined, which drops its key or leaves a gap that `filter`
  // closes; one that was empty from the start stays. `{a: "/media/x.png", b: "", c:
  // ["/media/x.png", "cat"]}` becomes `{b: "", c: ["cat"]}`.
  return JSON.parse(JSON.stringify(recipe), (_, value: unknown) => {
    if (typeof value === "string") return value && (value.replace(ADDRESS, "") || undefined);
    return Array.isArray(value) ? value.filter((each) => each !== undefined) : value;
  });
}
