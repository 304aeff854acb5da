/*
 * Draws one tab of the follow page: a heading with the total, the rows that match the search, and
 * a line of text if there are none. `PagedView` passes in the loaded people, and the list filters
 * them by its keyword. Each row sends its taps back to the controller, directly or through the
 * action sheet.
 */
import { observer } from "mobx-react-lite";
import type { FollowUser } from "../../../api/peopleLists";
import { session } from "../../../api/Session";
import { FollowButton } from "../../../posts/people/FollowButton";
import { FollowRecommendationPanel } from "../../../posts/people/FollowRecommendationPanel";
import { PersonRow, RowButton } from "../../../posts/people/PersonRow";
import { ownProfile } from "../../../services/ownProfile";
import { LoginFirst } from "../../../ui/LoginFirst";
import { PagedView } from "../../../ui/PagedView";
import { FOLLOW_TABS, type FollowListController } from "./FollowListController";
import styles from "./PeopleTab.module.css";
import { showPersonActions } from "./showPersonActions";

/**
 * Recommendations have no entry here. The missing heading also marks them as the tab that needs no
 * login.
 */
const HEADINGS = ["我的关注", "我的粉丝"];
const NOBODY = ["还没有关注任何人", "还没有粉丝"];
const NO_MORE = "暂时没有更多了～";

interface Props {
  controller: FollowListController;
  tab: number;
}

export const PeopleTab = observer(({ controller, tab }: Props) => {
  const list = controller.lists[tab]!;
  const heading = HEADINGS[tab];
  const { followingCount, fansCount } = ownProfile.current ?? {};
  // Until the list has a total of its own, the profile's count stands in. For recommendations the
  // index is 2, past the end of the array, so the count stays undefined.
  const count = list.total ?? [followingCount, fansCount][tab];

  if (heading && !session.isAuthenticated) return <LoginFirst text={`登录后查看${heading}`} />;

  // Used both below the rows and in place of an empty list, so suggestions appear even to someone
  // who follows nobody.
  const end = tab === FOLLOW_TABS.following && (
    <FollowRecommendationPanel
      people={controller.suggestions}
      isAnnounced
      onDiscover={() => controller.select(FOLLOW_TABS.recommended)}
    />
  );
  return (
    <PagedView
      list={list.people}
      reach="200vh"
      empty={end}
      end={end}
      onRefresh={() => controller.refresh()}
    >
      {(people) => {
        // Later pages may still hold a match, so the text for no rows waits until the list has
        // ended. With loaded people it speaks of the search; with none, a count of 0 or undefined
        // gives the tab's own text, and a higher count gives `NO_MORE`. The heading is hidden
        // during a search, as its count covers the whole list.
        const matching = list.matching(people);
        return (
          <>
            {heading && count !== undefined && !list.keyword && (
              <h2 className={styles.heading}>
                {heading}（{count}人）
              </h2>
            )}
            <ul className={styles.rows}>
              {matching.map((person) => (
                <Row key={person.id} controller={controller} tab={tab} person={person} />
              ))}
            </ul>
            {matching.length === 0 && list.people.hasEnded && (
              <p className={styles.blank}>
                {people.length > 0 ? "没有搜索到相关用户" : (!count && NOBODY[tab]) || NO_MORE}
              </p>
            )}
          </>
        );
      }}
    </PagedView>
  );
});

/**
 * The remark comes before the name, and the id is the last resort. Everyone on the fans tab counts
 * as a fan, whatever `isMutual` says.
 */
const Row = observer(({ controller, tab, person }: Props & { person: FollowUser }) => {
  const { id, name, remarkName, isMutual } = person;
  return (
    <PersonRow person={person} name={remarkName || name || id}>
      <FollowButton
        userId={id}
        name={name}
        isFan={isMutual || tab === FOLLOW_TABS.fans}
        onToggle={() => void controller.toggleFollow(person)}
      />
      {tab === FOLLOW_TABS.recommended ? (
        <RowButton
          icon="close"
          label={`不再推荐${name}`}
          onTap={() => controller.recommended.drop(id)}
        />
      ) : (
        <RowButton
          icon="more"
          label={`更多：${remarkName || name}`}
          onTap={() => void showPersonActions(controller, person)}
        />
      )}
    </PersonRow>
  );
});
