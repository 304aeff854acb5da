/*
 * Shows the posts of followed people, with a bar above to limit them to one person, and
 * suggestions of whom to follow where posts are missing or end. The chosen filter lives in `feed`,
 * while `FollowTabController` loads the bloggers and the suggestions. Guests get the suggestions
 * alone.
 */
import { observer } from "mobx-react-lite";
import { session } from "../../../api/Session";
import { usePageController } from "../../../kernel/PageContext";
import { FollowRecommendationPanel } from "../../../posts/people/FollowRecommendationPanel";
import type { CardPlace } from "../../../services/analytics/PostCardAnalytics";
import { WaterfallGrid } from "../../../posts/grid/WaterfallGrid";
import type { WaterfallController } from "../WaterfallController";
import type { Bloggers } from "./Bloggers";
import styles from "./FollowTab.module.css";
import { FollowTabController } from "./FollowTabController";
import { RecommendedBloggersBar } from "./RecommendedBloggersBar";

const PLACE: CardPlace = { position: "tab_home_follow" };
const NOBODY_YET = "还没有关注，在这里查看你关注的人～";

/**
 * `followsSomebody` has three states. While it is undefined and `people` is empty, the answer is
 * not known yet, so the hint stays blank and does not claim that the person follows nobody.
 */
function hintFor({ people, followsSomebody }: Bloggers): string {
  if (people.length > 0 || followsSomebody) return "你关注的人最近没有发布视频";
  return followsSomebody === false ? NOBODY_YET : "";
}

export const FollowTab = observer(({ feed }: { feed: WaterfallController }) => {
  const { bloggers, people } = usePageController(() => new FollowTabController(feed));
  const { followBloggerFilter: selectedId } = feed;

  function select(userId: string | undefined) {
    // A tap on the button that is already chosen refreshes the list. This holds for "全部" too,
    // where both values are undefined.
    if (userId === selectedId) void feed.followed.refreshFromTop();
    else void feed.applyFollowBloggerFilter(userId);
  }

  // This return must stay below `usePageController`, as hooks have to run in the same order on
  // each render.
  if (!session.isAuthenticated)
    return (
      <div className={styles.guest}>
        <FollowRecommendationPanel people={people} hint={NOBODY_YET} />
      </div>
    );

  return (
    <div className={styles.tab}>
      {bloggers.people.length > 0 && (
        <RecommendedBloggersBar
          bloggers={bloggers.people}
          selectedId={selectedId}
          onSelect={select}
        />
      )}
      <div className={styles.posts}>
        <WaterfallGrid
          list={feed.followed}
          place={PLACE}
          showPublishTime
          empty={
            <FollowRecommendationPanel
              people={people}
              hint={selectedId ? "TA 还没有发布内容哦" : hintFor(bloggers)}
            />
          }
          end={
            <FollowRecommendationPanel
              people={people}
              hint="最近三个月的更新已看完，试试关注更多人吧～"
            />
          }
        />
      </div>
    </div>
  );
});
