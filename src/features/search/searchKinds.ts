import type { SearchTab } from "../../posts/calls/search";
import type { FeedName } from "../../posts/calls/streamCall";

export interface ResultTab {
  readonly title: string;
  readonly finds: readonly SearchTab[];
  readonly nothing: string;
}

export interface SearchKind {
  readonly where: FeedName;
  readonly historyKey: string;
  readonly pageSize: number;
  readonly noBio: string;
  /** Whether the signed-in person's own row shows their number of followers. */
  readonly showsOwnFans: boolean;
  readonly tabs: readonly ResultTab[];
}

export const PEOPLE: ResultTab = {
  title: "用户",
  finds: ["user"],
  nothing: "没有搜索到相关用户",
};
const VIDEOS: ResultTab = { title: "视频", finds: ["video"], nothing: "没有搜索到相关视频" };
const allOf = (...finds: readonly SearchTab[]): ResultTab => ({
  title: "全部",
  finds,
  nothing: "没有搜索到相关内容",
});

export const SEARCHES: Readonly<Record<FeedName, SearchKind>> = {
  home: {
    where: "home",
    historyKey: "search_history_keywords_v1",
    pageSize: 10,
    noBio: "暂无简介",
    showsOwnFans: true,
    tabs: [allOf("video", "user"), PEOPLE, VIDEOS],
  },
  circle: {
    where: "circle",
    historyKey: "circle_search_history_keywords_v1",
    pageSize: 20,
    noBio: "暂无个性签名",
    showsOwnFans: false,
    tabs: [
      allOf("video", "image_text", "image_set", "user"),
      PEOPLE,
      VIDEOS,
      { title: "图文", finds: ["image_text", "image_set"], nothing: "没有搜索到相关图文" },
    ],
  },
};
