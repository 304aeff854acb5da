export interface GuidePageData {
  readonly title: string;
  readonly subtitle: string;
  /** The background's colours, from the top left corner to the bottom right one. */
  readonly gradient: readonly [string, string];
}

export const guidePages: readonly GuidePageData[] = [
  {
    title: "欢迎来到澜朵",
    subtitle: "精彩短剧，随时随地观看",
    gradient: ["#6448fe", "#5fc6ff"],
  },
  {
    title: "AI智能创作",
    subtitle: "一键生成短剧视频，释放创作灵感",
    gradient: ["#fe6197", "#ffb463"],
  },
  {
    title: "个性化推荐",
    subtitle: "为您推荐最喜爱的短剧内容",
    gradient: ["#61a3fe", "#63ffd5"],
  },
];
