import type { Backend } from "../Backend";
import { EVERYONE } from "../messages/Notice";

const HOUR_MS = 60 * 60_000;

export function addSampleNotices({ clock, notices }: Backend): void {
  notices.add(
    {
      accountId: EVERYONE,
      kind: "system",
      title: "欢迎来到澜朵",
      content: "写下第一个故事，让它动起来。",
    },
    clock() - 72 * HOUR_MS,
  );
  notices.add(
    {
      accountId: EVERYONE,
      kind: "activity",
      title: "春日短剧周",
      content: "用三分钟讲一个关于春天的故事，入选作品上首页。",
      linkUrl: "/activity/spring-drama-week/?targetid=spring-drama-week",
      imageUrl: "/media/pictures/spring-drama-week.svg",
    },
    clock() - 20 * HOUR_MS,
  );
}
