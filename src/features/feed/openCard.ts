import { session } from "../../api/Session";
import { pages } from "../../kernel/PageStack";
import { dramaArguments } from "../../posts/dramaArguments";
import type { WaterfallItem } from "../../posts/WaterfallItem";
import type { CardPlace } from "../../services/analytics/PostCardAnalytics";
import { HOME_TABS, type WaterfallController } from "./WaterfallController";

/** So many posts of a list a guest may open. */
const FREE_POSTS = 5;
const STREAM_PAGE_SIZE = 20;

/** Opens a post from the list on show. A video goes on into the list it was found in. */
export function openCard(feed: WaterfallController, place: CardPlace, item: WaterfallItem): void {
  const index = feed.list.posts.items.findIndex(({ id }) => id === item.id);
  if (!session.isAuthenticated && index >= FREE_POSTS) return void session.login();

  const id = encodeURIComponent(item.id);
  const heroTag = `${place.position}_${item.id}`;
  if (item.contentType === "video")
    void pages.open(`/drama?postId=${id}`, {
      ...dramaArguments(item, heroTag),
      ...listArguments(feed, place, index),
      ...coverSize(item),
      startPostId: item.id,
    });
  else void pages.open(`/circle/post?post_id=${id}&type=1`, { item, heroTag });
}

/** Which list it is, and how it goes on. */
function listArguments({ tab, city }: WaterfallController, place: CardPlace, index: number) {
  const isDiscover = tab === HOME_TABS.discover;
  return {
    tabIndex: tab,
    isDiscover,
    startItemIndex: index,
    videoPosition: place.position,
    ...(isDiscover && {
      sourceTagId: Number(place.tagId),
      sourceTagName: place.tagName,
      sourceRequestPage: Math.floor(index / STREAM_PAGE_SIZE) + 1,
      sourceOrderBy: "hot",
    }),
    ...(tab === HOME_TABS.sameCity && { cityName: city.name, cityAdcode: city.adcode }),
  };
}

/** Known at once for a cover that has been on the screen; the video's page then needs no guess. */
function coverSize({ homeVideoCoverUrl, imageUrl }: WaterfallItem) {
  const image = new Image();
  image.src = homeVideoCoverUrl ?? imageUrl;
  if (!image.complete || image.naturalWidth === 0) return {};
  return { homeCoverWidth: image.naturalWidth, homeCoverHeight: image.naturalHeight };
}
