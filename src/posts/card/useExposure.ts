import { reaction } from "mobx";
import { type RefObject, useEffect } from "react";
import { usePage } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import {
  AnalyticsVideoBoxCard,
  type CardPlace,
  type PostCardAnalytics,
} from "../../services/analytics/PostCardAnalytics";
import { analyticsContentOf } from "../analyticsContentOf";
import type { Post } from "../Post";

/** The share of a card that must be visible for the post to count as seen. */
const SHARE = 0.5;

const actions = new WeakMap<Element, () => void>();
let observer: IntersectionObserver | undefined;

export function useExposure(
  card: RefObject<Element | null>,
  item: Post,
  place: CardPlace | undefined,
  analytics: PostCardAnalytics = AnalyticsVideoBoxCard,
): void {
  const page = usePage();
  useEffect(() => {
    const element = card.current;
    if (!element || !place) return;
    actions.set(element, () => analytics.trackExpose(analysed(item), place, exposeSession(place)));
    // Stops while another page covers this one, since the browser would still report the card as visible.
    const end = reaction(
      () => pages.isCovered(page),
      (isCovered) => (isCovered ? unwatch(element) : watch(element)),
      { fireImmediately: true },
    );
    return () => {
      end();
      unwatch(element);
    };
  }, [card, item, place, analytics, page]);
}

/** The name under which a list's seen posts are remembered. */
export const exposeSession = ({ position, tagId = "", scope }: CardPlace) =>
  scope ?? position + tagId;

export function analysed(item: Post) {
  return { id: item.id, title: item.title, contentType: analyticsContentOf(item).contentType };
}

function watch(element: Element): void {
  observer ??= new IntersectionObserver(takeSeen, { threshold: SHARE });
  observer.observe(element);
}

const unwatch = (element: Element) => observer?.unobserve(element);

function takeSeen(entries: readonly IntersectionObserverEntry[]): void {
  for (const { target, intersectionRatio } of entries) {
    if (intersectionRatio < SHARE) continue;
    unwatch(target);
    actions.get(target)?.();
  }
}
