/**
 * Maps short names in code to the event names that are sent, and derives from them the type of the
 * same name. `as const` keeps the values as literals; without it the type would widen to `string`
 * and let misspelt names through.
 */
export const AnalyticsEventName = {
  activate: "activate",

  like: "like",
  unlike: "unlike",
  collect: "collect",
  uncollect: "uncollect",
  comment: "comment",
  commentDelete: "comment_delete",
  share: "share",
  follow: "follow",
  unfollow: "unfollow",

  tabHomeClick: "bottom_tab_bar_tab_home_click",
  tabCircleClick: "bottom_tab_bar_tab_circle_click",
  tabMessageClick: "bottom_tab_bar_tab_message_click",
  tabMineClick: "bottom_tab_bar_tab_mine_click",
  tabPublishClick: "bottom_tab_bar_tab_publish_btn_click",

  tabHomeTabFollowClick: "tab_home_tab_follow_click",
  tabHomeTabDiscoverClick: "tab_home_tab_discover_click",
  tabHomeTabAiAgentClick: "tab_home_tab_ai_agent_click",
  tabHomeTabCityClick: "tab_home_tab_city_click",
  tabHomeTabDiscoverCategoryTabRecommendClick: "tab_home_tab_discover_tag_recommend_click",
  tabHomeTabDiscoverCategoryTabClick: "tab_home_tab_discover_tag_click",
  tabCircleTabClick: "tab_circle_tab_click",

  videoBoxCardExpose: "video_box_card_expose",
  videoBoxCardClick: "video_box_card_click",
  circlePostCardExpose: "circle_post_card_expose",
  circlePostCardClick: "circle_post_card_click",
  pageVideoDetail: "page_video_detail",
} as const;

/**
 * A union of the values, not of the keys: "comment_delete" fits, "commentDelete" doesn't. The
 * object and the type may share a name because TypeScript keeps values and types apart.
 */
export type AnalyticsEventName = (typeof AnalyticsEventName)[keyof typeof AnalyticsEventName];
