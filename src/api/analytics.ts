/*
 * Reports events and periods of use to the server. Each event is merged with the app-wide
 * parameters held in this module and with the current time, then sent in a batch; a single event
 * is a batch of one. Other calls can use the same merging to attach an event to their own request.
 */
import { now } from "../kernel/clock";
import { perform } from "./request";

type Parameters = Readonly<Record<string, unknown>>;

export type AnalyticsEventName =
  | "activate"
  | "like"
  | "unlike"
  | "collect"
  | "uncollect"
  | "comment"
  | "comment_delete"
  | "share"
  | "follow"
  | "unfollow"
  | "bottom_tab_bar_tab_home_click"
  | "bottom_tab_bar_tab_circle_click"
  | "bottom_tab_bar_tab_message_click"
  | "bottom_tab_bar_tab_mine_click"
  | "bottom_tab_bar_tab_publish_btn_click"
  | "tab_home_tab_follow_click"
  | "tab_home_tab_discover_click"
  | "tab_home_tab_city_click"
  | "tab_home_tab_discover_tag_recommend_click"
  | "tab_home_tab_discover_tag_click"
  | "tab_circle_tab_click"
  | "video_box_card_expose"
  | "video_box_card_click"
  | "circle_post_card_expose"
  | "circle_post_card_click"
  | "page_video_detail";

export interface AnalyticsEventTrackParams {
  readonly eventName: AnalyticsEventName;
  readonly publicParams?: Parameters;
  readonly privateParams?: Parameters;
}

/**
 * A function rather than a value, so the parameters are read afresh for each event. Until a source
 * is set, it adds nothing.
 */
let appParams: () => Parameters = () => ({});

export function setAnalyticsPublicParams(source: typeof appParams): void {
  appParams = source;
}

export function resolveEventTrackParams(event: AnalyticsEventTrackParams) {
  const { eventName, publicParams, privateParams = {} } = event;
  // Later spreads win: the event's own parameters beat the app's, and both beat the clock. With
  // `page` "home" from the app and "post" from the event, "post" is sent.
  return {
    event_name: eventName,
    public_params: { event_ts: now(), ...appParams(), ...publicParams },
    private_params: privateParams,
  };
}

export async function track(events: readonly AnalyticsEventTrackParams[]): Promise<void> {
  // The time is taken here and not when the event happened, so events that were collected first
  // need their own `event_ts`.
  const event_track_list = events.map((event) => ({
    event_track_params: resolveEventTrackParams(event),
  }));
  // As in `fetch`, `keepalive` lets the request finish although the page is being closed.
  const options = { body: { event_track_list }, keepalive: true };
  await perform("POST", "/api/v2/home/event/track", options);
}

export function trackOne(event: AnalyticsEventTrackParams): Promise<void> {
  return track([event]);
}

/** Times are in the phone's time zone, written as "2025-01-31 09:05:07". */
export async function startUserActivity(uuid: string, start: string): Promise<void> {
  await perform("POST", "/api/v1/user/activity/start", { body: { uuid, start } });
}

export async function endUserActivity(uuid: string, end: string): Promise<void> {
  // The uuid must be the one given at the start, since it ties the two calls together. `keepalive`
  // matters here because a period may end with the page itself.
  await perform("POST", "/api/v1/user/activity/end", { body: { uuid, end }, keepalive: true });
}
