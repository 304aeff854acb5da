import { observer } from "mobx-react-lite";
import { type ReactNode, useRef, useState } from "react";
import type { FollowUser } from "../../../api/follow";
import { session } from "../../../api/Session";
import { FollowButton } from "../../../posts/FollowButton";
import { FollowRecommendationPanel } from "../../../posts/people/FollowRecommendationPanel";
import { PersonRow, RowButton } from "../../../posts/people/PersonRow";
import { Approach } from "../../../ui/Approach";
import { GradientButton } from "../../../ui/GradientButton";
import { ListEnd } from "../../../ui/ListEnd";
import { LoadFailed } from "../../../ui/NoData";
import { PullSpace } from "../../../ui/PullSpace";
import { PullToRefresh } from "../../../ui/PullToRefresh";
import { Spinner } from "../../../ui/Spinner";
import { useStill } from "../../../ui/useStill";
import { FOLLOW_TABS, type FollowListController } from "./FollowListController";
import styles from "./PeopleTab.module.css";
import type { PeopleList } from "./PeopleList";
import { showPersonActions } from "./showPersonActions";

/** What stands above a list, before the number of people on it. */
const HEADINGS = ["我的关注", "我的粉丝"];

interface Props {
  controller: FollowListController;
  tab: number;
}

export const PeopleTab = observer(({ controller, tab }: Props) => {
  const scroller = useRef<HTMLDivElement>(null);
  const [pull] = useState(() => new PullToRefresh(() => controller.refresh()));
  const { suggestions } = controller;
  const list = controller.lists[tab]!;
  const shown = useStill(list.matching, pull.isRunning);
  const heading = HEADINGS[tab];

  if (heading && !session.isAuthenticated)
    return (
      <div className={styles.guest}>
        <p>登录后查看{heading}</p>
        <GradientButton onClick={() => void session.login()}>登录</GradientButton>
      </div>
    );

  return (
    <div ref={scroller} className={styles.scroller}>
      <PullSpace pull={pull} scroller={scroller}>
        {heading && list.total !== undefined && !list.keyword && (
          <h2 className={styles.heading}>
            {heading}（{list.total}人）
          </h2>
        )}
        <ul className={styles.rows}>
          {shown.map((person) => (
            <Row key={person.id} controller={controller} tab={tab} person={person} />
          ))}
        </ul>
        <End list={list} isBlank={shown.length === 0}>
          {tab === FOLLOW_TABS.following && (
            <FollowRecommendationPanel
              people={suggestions}
              changesFeed
              onDiscover={() => controller.select(FOLLOW_TABS.recommended)}
            />
          )}
        </End>
      </PullSpace>
    </div>
  );
});

const Row = observer(({ controller, tab, person }: Props & { person: FollowUser }) => {
  const { id, name, remarkName, isFollowed, isMutual } = person;
  return (
    <PersonRow person={person} name={remarkName || name}>
      <FollowButton
        userId={id}
        name={name}
        isFollowed={isFollowed}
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

interface EndProps {
  list: PeopleList;
  /** Nobody is on show: there are none, or none that match. */
  isBlank: boolean;
  /** Follows the last one. */
  children: ReactNode;
}

const End = observer(({ list: { people }, isBlank, children }: EndProps) => {
  const { items, canLoadMore, hasEnded, hasFailed, state } = people;
  if (state === "refreshFailed" && items.length === 0)
    return <LoadFailed onRetry={() => void people.retry()} />;
  if (!hasEnded)
    return (
      <>
        {canLoadMore && (
          <Approach key={items.length} reach="200vh" onSeen={() => void people.loadMore()} />
        )}
        {isBlank && !hasFailed ? (
          <p className={styles.waiting}>
            <Spinner size={28} />
          </p>
        ) : (
          <ListEnd posts={people} />
        )}
      </>
    );
  return (
    <>
      {isBlank && <p className={styles.blank}>暂时没有更多了～</p>}
      {children}
    </>
  );
});
