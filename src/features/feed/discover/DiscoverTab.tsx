/*
 * Shows the discover tab: a bar of topics above a pager with one grid per topic. Both the bar and
 * the pager read and set the topic selected in `DiscoverFeed`, so they stay together. The campaign
 * card leads each topic's grid and comes from one shared offer, so closing it in one topic closes
 * it in all.
 */
import { observer } from "mobx-react-lite";
import { useMemo } from "react";
import { session } from "../../../api/Session";
import { type PostTag, RECOMMENDED_TAG } from "../../../posts/PostTag";
import { analyticsQueue } from "../../../services/analytics/analyticsQueue";
import type { CardPlace } from "../../../services/analytics/PostCardAnalytics";
import { SwipePager } from "../../../ui/SwipePager";
import { WaterfallGrid } from "../../../posts/grid/WaterfallGrid";
import type { WaterfallController } from "../WaterfallController";
import { activityLead } from "./DiscoverActivityCard";
import styles from "./DiscoverTab.module.css";
import { DiscoverTopicTagsBar } from "./DiscoverTopicTagsBar";

export const DiscoverTab = observer(({ feed }: { feed: WaterfallController }) => {
  const { discover } = feed;
  const { tags, selectedTag } = discover;

  // Tapping the selected topic refreshes its list from the top. Ids are compared because topics
  // from the server are new objects.
  function tap(tag: PostTag) {
    countTap(tag);
    if (tag.id === selectedTag.id) void discover.list.refreshFromTop();
    else discover.selectTag(tag);
  }

  return (
    <div className={styles.tab}>
      <DiscoverTopicTagsBar
        tags={tags}
        selected={selectedTag}
        isHidden={discover.list.isGoingDown}
        onTap={tap}
      />
      <SwipePager
        index={tags.findIndex(({ id }) => id === selectedTag.id)}
        onIndexChange={(index) => discover.selectTag(tags[index]!)}
        pages={tags.map((tag) => ({ key: tag.id, build: () => <TagPage feed={feed} tag={tag} /> }))}
      />
    </div>
  );
});

/**
 * Each page observes `activity.shown` itself, so a change of the card redraws these pages.
 */
const TagPage = observer(
  ({ feed, tag: { id, name } }: { feed: WaterfallController; tag: PostTag }) => {
    const { activity } = feed.discover;
    const place = useMemo<CardPlace>(
      () => ({ position: "tab_home_discover", tagId: String(id), tagName: name }),
      [id, name],
    );
    const entry = activity.shown;
    // Without a campaign the lead is undefined. Otherwise it stays the same object until the
    // campaign changes.
    const lead = useMemo(
      () => entry && activityLead(entry, () => activity.hide()),
      [entry, activity],
    );

    return <WaterfallGrid list={feed.discover.listOf({ id, name })} place={place} lead={lead} />;
  },
);

/**
 * Counts taps of signed-in people only. The recommended topic has an event of its own, and swiping
 * to a topic isn't counted, since the pager calls `selectTag` directly.
 */
function countTap({ id, name }: PostTag): void {
  if (!session.isAuthenticated) return;
  const eventName =
    id === RECOMMENDED_TAG.id
      ? "tab_home_tab_discover_tag_recommend_click"
      : "tab_home_tab_discover_tag_click";
  const privateParams = { category_id: String(id), category_name: name };
  analyticsQueue.add({ eventName, privateParams });
}
