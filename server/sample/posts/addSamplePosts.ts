/*
 * Turns the written samples into posts with comments, counts and reactions. contentOf and
 * articleOf shape the content, newPostOf adds author, place, tags and time, and publish stores a
 * whole batch, then its comments, then the sample people's views, likes and favourites. Unseen
 * posts skip publish and so get neither comments nor reactions from it. addSamplePosts registers
 * TAGS before it looks up tags by name.
 */
import type { Backend } from "../../Backend";
import { Dice } from "../../media/Dice";
import type { NewComment } from "../../posts/Comment";
import { SCOPE, type Scope } from "../../posts/Post";
import { residentNamed, SAMPLE_PEOPLE } from "../people";
import {
  cardCoverUrl,
  filmCoverUrl,
  filmUrl,
  pictureUrl,
  placeNamed,
  playlistUrl,
} from "../resources";
import { ARTICLES } from "./articles";
import { ARTWORKS } from "./artworks";
import { CIRCLE, CIRCLE_ARTICLES } from "./circle";
import { CITY } from "./city";
import { DRAMAS } from "./dramas";
import { FOOD } from "./food";
import { HOME } from "./home";
import { MOMENTS } from "./moments";
import { readComments, type SamplePost } from "./SamplePost";
import { TRAVEL } from "./travel";
import { UNSEEN } from "./unseen";
import { SHORT_VIDEOS } from "./videos";

const DAY_MS = 24 * 60 * 60_000;

const TAGS = ["短剧", "旅行", "美食", "萌宠", "城市", "治愈", "手作", "光影", "音乐", "读书"];

/**
 * Indexed by heat from 1 to 5, so heat 3 starts from 260 likes; the 0 only fills index 0.
 */
const LIKES = [0, 9, 48, 260, 1400, 7200];

/**
 * Without `text`, because the words are already in `content`.
 */
interface Draft {
  readonly sample: Omit<SamplePost, "text">;
  readonly content: (ReturnType<typeof contentOf> | ReturnType<typeof articleOf>) & {
    readonly scope?: Scope;
  };
}

export function addSamplePosts(backend: Backend): void {
  const tags = TAGS.map((name, index) => ({ id: index + 1, name, isOffered: true }));
  backend.posts.addTags(tags);

  const written = [...DRAMAS, ...TRAVEL, ...FOOD, ...CITY, ...HOME, ...MOMENTS, ...ARTWORKS];
  publish(backend, "sample", [
    ...written.map((sample) => ({ sample, content: contentOf(sample) })),
    ...ARTICLES.map((sample) => ({ sample, content: articleOf(sample) })),
  ]);
}

export function addSampleVideos(backend: Backend): void {
  const drafts = SHORT_VIDEOS.map((sample) => ({ sample, content: contentOf(sample) }));
  publish(backend, "video", drafts);
}

export function addSampleCirclePosts(backend: Backend): void {
  const drafts = [
    ...CIRCLE.map((sample) => ({ sample, content: contentOf(sample) })),
    ...CIRCLE_ARTICLES.map((sample) => ({ sample, content: articleOf(sample) })),
  ];
  const scope = SCOPE.circle;
  publish(
    backend,
    "circle",
    drafts.map(({ sample, content }) => ({ sample, content: { ...content, scope } })),
  );
}

export function addSampleUnseenPosts(backend: Backend): void {
  const unseen = UNSEEN.map(({ review, ...sample }, index) => {
    const post = newPostOf(backend, `unseen-${index + 1}`, { sample, content: contentOf(sample) });
    // `counts` comes after the spread and so replaces the figures that newPostOf worked out.
    return { ...post, review, counts: {} };
  });
  backend.posts.addAll(unseen);
}

function publish(backend: Backend, name: string, given: Draft[]): void {
  const { clock, comments, likesAndViews, news, posts } = backend;
  // Oldest first, so `sample-1` is the post with the largest daysAgo. Adding a sample can
  // therefore renumber the newer ones.
  const drafts = given.toSorted((a, b) => b.sample.daysAgo - a.sample.daysAgo);
  const added = posts.addAll(
    drafts.map((draft, index) => newPostOf(backend, `${name}-${index + 1}`, draft)),
  );

  // Pairs stored posts with drafts by index, which relies on addAll returning them in the order
  // given.
  const talks = added.flatMap(({ id, createdAt }, index) => {
    const { talk } = drafts[index]!.sample;
    return talk ? commentsOf(talk, id, createdAt, clock()) : [];
  });
  for (const comment of comments.addAll(talks)) news.comment(comment);

  for (const { id: accountId } of SAMPLE_PEOPLE) {
    const dice = new Dice(accountId);
    // The filter draws for all posts before the loop body draws for the first.
    for (const post of added.filter(() => dice.chance(0.2))) {
      // One moment serves view, like and favourite: for a post 10 days old, 3 to 10 days after it
      // appeared.
      const at = Math.round(post.createdAt + (clock() - post.createdAt) * dice.between(0.3, 1));
      likesAndViews.add(accountId, "VIEW", post.id, at);
      for (const [kind, chance] of [
        ["LIKE", 0.6],
        ["FAVORITE", 0.25],
      ] as const)
        if (dice.chance(chance)) {
          likesAndViews.add(accountId, kind, post.id, at);
          news.postMark(true, kind, post, accountId, at);
        }
    }
  }
}

function newPostOf({ clock, posts }: Backend, id: string, { sample, content }: Draft) {
  // The region falls back to the author's city, but adcode is set only from the post's own city.
  // `content` is spread last, so its fields would win over those above.
  return {
    id,
    title: sample.title,
    authorId: residentNamed(sample.by).id,
    region: placeNamed(sample.city ?? residentNamed(sample.by).city).province,
    adcode: sample.city && placeNamed(sample.city).adcode,
    tagIds: posts.tagsNamed(sample.tags),
    createdAt: Math.round(clock() - sample.daysAgo * DAY_MS),
    counts: countsOf(sample),
    ...content,
  };
}

function contentOf({ text = "", film, cover, isStreamed, pictures = [], prompt }: SamplePost) {
  // Without a prompt this is undefined or empty, and spreading it adds no fields.
  const made = prompt && { isAi: 0, aiPromptSummary: { prompt } };
  if (film)
    return {
      contentType: "VIDEO" as const,
      description: text,
      ...(cover
        ? { coverUrl: cardCoverUrl(cover), homeCoverUrl: filmCoverUrl(film) }
        : { coverUrl: filmCoverUrl(film) }),
      mediaUrls: [filmUrl(film)],
      ...(isStreamed && { hlsUrl: playlistUrl(film) }),
      ...made,
    };
  // The first picture becomes the cover and isn't repeated in mediaUrls, so a single picture
  // leaves that list empty. Names that start with a slash are addresses already, such as those of
  // the drawn artworks.
  const [coverUrl = "", ...mediaUrls] = pictures.map((name) =>
    name.startsWith("/") ? name : pictureUrl(name),
  );
  return { contentType: "IMAGE_SET" as const, description: text, coverUrl, mediaUrls, ...made };
}

function articleOf({ cover, body }: (typeof ARTICLES)[number]) {
  // A line such as `图：name` becomes the address of that picture; the lines around it stay as
  // written.
  const description = body
    .trim()
    .replace(/^图：(.+)$/gm, (_line, name: string) => pictureUrl(name));
  return {
    contentType: "IMAGE_TEXT" as const,
    description,
    coverUrl: pictureUrl(cover),
  };
}

function countsOf({ title, heat, daysAgo }: Pick<SamplePost, "title" | "heat" | "daysAgo">) {
  const dice = new Dice(title);
  // Young posts get fewer likes: a factor of 0.25 at age 0, 0.75 after one day and 1 from 1.5 days
  // on.
  const spread = Math.min(1, 0.25 + daysAgo / 2);
  const likes = Math.round(LIKES[heat]! * dice.between(0.6, 1.7) * spread);
  // The other figures follow from the rounded likes; the 12 keeps views above zero even when likes
  // is 0.
  return {
    likes,
    favorites: Math.round(likes * dice.between(0.07, 0.35)),
    shares: Math.round(likes * dice.between(0.02, 0.09)),
    views: Math.round(likes * dice.between(8, 24)) + 12,
  };
}

function commentsOf(talk: string, postId: string, from: number, until: number): NewComment[] {
  const dice = new Dice(talk);
  const remarks = readComments(talk);
  // Also applied to `head` and `answered`, which are positions in the same talk, so replies point
  // to ids made here.
  const idOf = (place: number) => `${postId}-${place + 1}`;
  // With three remarks, the first falls at (0.2 to 0.8) / 4 squared, 0.25 to 4 percent of the way
  // to now, and the third at 30 to 49 percent. The talk's order holds, as one remark's largest
  // offset of 0.8 stays below the next one's smallest, 1.2.
  return remarks.map(({ by, words, head, to }, index) => {
    // More comments come early than late.
    const said = ((index + dice.between(0.2, 0.8)) / (remarks.length + 1)) ** 2;
    const { id: authorId, city } = residentNamed(by);
    // The last thing that person said before this remark; `place < index` keeps a later one from
    // being chosen.
    const answered = remarks.findLastIndex((remark, place) => place < index && remark.by === to);
    // `head` is compared with undefined because 0 is a valid position. First remarks get up to 9
    // ** 2.2, about 126 likes, and replies up to 4 ** 2.2, about 21.
    return {
      id: idOf(index),
      postId,
      authorId,
      content: words,
      region: placeNamed(city).province,
      createdAt: Math.round(from + (until - from) * said),
      likeCount: Math.round(dice.between(0, head === undefined ? 9 : 4) ** 2.2),
      ...(head !== undefined && { rootId: idOf(head) }),
      ...(to && { toCommentId: idOf(answered), toUserId: residentNamed(to).id }),
    };
  });
}
