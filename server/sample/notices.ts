/*
 * Fills the notice lists of the sample people with house notices, word on their newest post and
 * likes on their comments. Notices for everyone are added once under EVERYONE; the rest are added
 * for each sample person. Posts, comments and the drama week tag should be there beforehand, since
 * all of them are looked up here. Marking as read comes last for each person, so that it covers
 * what was just added.
 */
import type { Backend } from "../Backend";
import { Dice } from "../media/Dice";
import { EVERYONE, type Notice, NOTICE_KINDS } from "../messages/Notice";
import { NEIGHBOURS } from "./neighbours";
import { residentNamed, SAMPLE_PEOPLE } from "./people";

const HOUR_MS = 60 * 60_000;
/** The sample people have read all notices that are older than this. */
const READ_AFTER_HOURS = 24;

type House = Pick<Notice, "kind" | "title" | "content" | "linkUrl" | "linkName" | "imageUrl"> & {
  readonly hoursAgo: number;
};

const FOR_EVERYONE: readonly House[] = [
  {
    kind: "activity",
    title: "每天签到，学识值天天涨",
    content: "连续签到七天，第七天一次领 400 学识值。漏一天就从头算起，记得来。",
    linkUrl: "/check-in",
    linkName: "去签到",
    hoursAgo: 290,
  },
  {
    kind: "activity",
    title: "幸运抽奖上新：博物馆联名周边",
    content: "100 学识值抽一次，每天两次机会。文物复刻摆件、历史人物盲盒和耳机都在奖池里。",
    linkUrl: "/lottery",
    linkName: "试试手气",
    hoursAgo: 150,
  },
  {
    kind: "system",
    title: "欢迎来到澜朵",
    content: "写下第一个故事，让它动起来。",
    hoursAgo: 72,
  },
];

const springDramaWeek = (tagId: number): House => ({
  kind: "activity",
  title: "春日短剧周",
  content: "用三分钟讲一个关于春天的故事，入选作品上首页。",
  linkUrl: `/activity/spring-drama-week/?targetid=${tagId}`,
  linkName: "查看活动",
  imageUrl: "/media/pictures/spring-drama-week.svg",
  hoursAgo: 20,
});

const FOR_RESIDENTS: readonly House[] = [
  {
    kind: "system",
    title: "隐私政策有更新",
    content: "我们把相册、位置和麦克风各用在哪里写得更清楚了。继续使用前，欢迎花两分钟读一读。",
    linkUrl: "/privacy_policy",
    linkName: "阅读隐私政策",
    hoursAgo: 400,
  },
  {
    kind: "system",
    title: "创作小贴士：封面决定第一眼",
    content:
      "竖版 3:4 的画面在首页显示得最完整。\n发布前点一下封面，挑人物表情最清楚的那一帧，比加大字更有用。",
    hoursAgo: 200,
  },
];

export function addSampleNotices(backend: Backend): void {
  const { clock, notices, posts } = backend;
  // hoursAgo is split off so that the stored notice gets an absolute createdAt instead.
  const add = (accountId: string, { hoursAgo, ...notice }: House) =>
    notices.add({ ...notice, accountId, createdAt: clock() - hoursAgo * HOUR_MS });

  for (const notice of FOR_EVERYONE) add(EVERYONE, notice);
  const [tagId] = posts.tagsNamed(["春日短剧周"]);
  add(EVERYONE, springDramaWeek(tagId!));
  for (const { id } of SAMPLE_PEOPLE) {
    for (const notice of FOR_RESIDENTS) add(id, notice);
    const newest = posts.find({ visitorId: id, authorIds: [id] }, "newest", {
      page: 1,
      size: 1,
    }).posts;
    for (const post of newest) backend.reviews.tell(post, true, post.createdAt);
    likeComments(backend, id);
    // With a limit of 24 hours, the 20-hour-old drama week notice stays unread while the
    // 72-hour-old welcome is read.
    const isOld = ({ createdAt }: Notice) => createdAt < clock() - READ_AFTER_HOURS * HOUR_MS;
    notices.markRead(id, notices.for(id, NOTICE_KINDS).filter(isOld));
  }
}

function likeComments({ clock, comments, news }: Backend, authorId: string): void {
  const dice = new Dice(authorId);
  for (const comment of comments.writtenBy(authorId, { page: 1, size: 8 }).comments) {
    const liker = residentNamed(dice.pick(NEIGHBOURS).name);
    // A point 10 to 90 percent of the way from the comment to now, so the like doesn't precede the
    // comment.
    const at = comment.createdAt + (clock() - comment.createdAt) * dice.between(0.1, 0.9);
    // The author check comes first because toggleLike already changes the like when it is called;
    // news follows only if its result is truthy.
    if (liker.id !== authorId && comments.toggleLike(liker.id, comment.id))
      news.commentLike(true, comment, liker.id, Math.round(at));
  }
}
