import { REVIEW, type Review } from "../../posts/Post";
import type { SamplePost } from "./SamplePost";

export const UNSEEN: readonly (SamplePost & { readonly review: Review })[] = [
  {
    by: "林晚晴",
    title: "末班车之后·片场花絮",
    text: "第三场雨戏拍了十一条，最后用的是第一条。",
    pictures: ["canal-night", "neon-still"],
    tags: ["短剧"],
    daysAgo: 0.02,
    heat: 1,
    review: REVIEW.waiting,
  },
  {
    by: "林晚晴",
    title: "下一部，想写一座会下雪的桥",
    pictures: ["snow-pavilion"],
    tags: ["短剧", "治愈"],
    daysAgo: 0.1,
    heat: 1,
    review: REVIEW.waiting,
  },
  {
    by: "林晚晴",
    title: "剧本互助群，加微信拉你进来",
    text: "写到第三集写不动的都来。",
    pictures: ["desk-night"],
    tags: ["短剧"],
    daysAgo: 6,
    heat: 1,
    review: REVIEW.failed,
  },
  {
    by: "陈屿",
    title: "蓝色第 214 种：凌晨的海",
    film: "sea-dusk",
    tags: ["光影"],
    daysAgo: 0.05,
    heat: 1,
    review: REVIEW.waiting,
  },
  {
    by: "苏小满",
    title: "剪片接单，加 vx 聊",
    pictures: ["desk-side"],
    tags: ["短剧"],
    daysAgo: 3,
    heat: 1,
    review: REVIEW.failed,
  },
];
