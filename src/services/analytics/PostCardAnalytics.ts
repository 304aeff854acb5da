/*
 * Turns the showing and tapping of post cards into events for the queue. Both go through one
 * private method that adds the post and its list, but showings are first checked against the ids
 * already seen in that session, while taps all count. The two exported objects differ in event
 * names and each keep their own record of seen posts.
 */
import type { AnalyticsContentType } from "./AnalyticsContentInteraction";
import type { AnalyticsEventName } from "../../api/analytics";
import { analyticsQueue } from "./analyticsQueue";

interface ShownPost {
  readonly id: string;
  readonly title: string;
  readonly contentType: AnalyticsContentType;
}

export interface CardPlace {
  /** The list, such as "tab_home_city_330100". */
  readonly position: string;
  /** Set to count a list's seen posts separately from other lists with the same `position`. */
  readonly scope?: string;
  readonly cityName?: string;
  readonly tagId?: string;
  readonly tagName?: string;
}

const CITY_POSITION = "tab_home_city";

export function tabHomeCity(adcode: string): string {
  // An empty `adcode` gives the bare prefix, "330100" gives "tab_home_city_330100". Both start
  // with the prefix that `listParams` looks for.
  return adcode ? `${CITY_POSITION}_${adcode}` : CITY_POSITION;
}

/** What events tell about the list that a post was in. */
export function listParams({ position, cityName = "", tagId = "", tagName = "" }: CardPlace) {
  // The city's name goes along only for positions that start with "tab_home_city"; for other lists
  // it is sent as an empty string even if the place has one.
  return {
    tag_id: tagId,
    tag_name: tagName,
    city_name: position.startsWith(CITY_POSITION) ? cityName : "",
  };
}

export class PostCardAnalytics {
  private readonly seen = new Map<string, Set<string>>();

  constructor(
    private readonly exposeEvent: AnalyticsEventName,
    private readonly clickEvent: AnalyticsEventName,
  ) {}

  /** Counts a post as seen, but only once per `session` of the list. */
  trackExpose(post: ShownPost, place: CardPlace, session = place.position): void {
    // Without an id, different posts would all count as the same one.
    if (!post.id) return;
    const seen = this.seen.get(session) ?? new Set();
    if (seen.has(post.id)) return;
    // Marked before the event is queued, so a post stays seen even if the queue drops its event
    // for lack of consent.
    this.seen.set(session, seen.add(post.id));
    this.add(this.exposeEvent, post, place);
  }

  trackClick(post: ShownPost, place: CardPlace): void {
    this.add(this.clickEvent, post, place);
  }

  /**
   * Takes the same string that `trackExpose` had as its session, which is the list's position
   * unless the caller gave another. Afterwards each post of that list counts once more.
   */
  clearExposeSession(session: string): void {
    this.seen.delete(session);
  }

  private add(eventName: AnalyticsEventName, post: ShownPost, place: CardPlace): void {
    const privateParams = {
      post_id: post.id,
      content_title: post.title,
      content_type: post.contentType,
      card_position: place.position || "unknown",
      ...listParams(place),
    };
    analyticsQueue.add({ eventName, privateParams });
  }
}

export const AnalyticsVideoBoxCard = new PostCardAnalytics(
  "video_box_card_expose",
  "video_box_card_click",
);

export const AnalyticsCirclePostCard = new PostCardAnalytics(
  "circle_post_card_expose",
  "circle_post_card_click",
);
