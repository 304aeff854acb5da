import { observer } from "mobx-react-lite";
import { useEffect, useRef, useState } from "react";
import { isFollowTargetCurrentUser } from "../../../api/follow";
import { FollowButton } from "../../../posts/FollowButton";
import { PersonRow } from "../../../posts/people/PersonRow";
import { Approach } from "../../../ui/Approach";
import { ListEnd } from "../../../ui/ListEnd";
import { LoadFailed } from "../../../ui/NoData";
import { PullSpace } from "../../../ui/PullSpace";
import { PullToRefresh } from "../../../ui/PullToRefresh";
import { Spinner } from "../../../ui/Spinner";
import { useStill } from "../../../ui/useStill";
import { PEOPLE } from "../searchKinds";
import type { SearchResults } from "../SearchResults";
import styles from "./FoundPeople.module.css";
import { NothingFound } from "./NothingFound";

export const FoundPeople = observer(({ results }: { results: SearchResults }) => {
  const people = results.allPeople;
  const scroller = useRef<HTMLDivElement>(null);
  const [pull] = useState(() => new PullToRefresh(() => people.refresh()));
  const items = useStill(people.items, pull.isRunning);
  useEffect(() => void people.refresh(), [people]);

  return (
    <div ref={scroller} className={styles.scroller}>
      <PullSpace pull={pull} scroller={scroller}>
        <ul className={styles.people}>
          {items.map((person) => (
            <PersonRow key={person.id} person={person}>
              {isFollowTargetCurrentUser(person.id) ? (
                <span className={styles.fans}>粉丝 {person.fansCount ?? "--"}</span>
              ) : (
                <FollowButton
                  userId={person.id}
                  name={person.name}
                  isFollowed={person.isFollowed}
                />
              )}
            </PersonRow>
          ))}
        </ul>
        {people.canLoadMore && (
          <Approach key={items.length} reach="150vh" onSeen={() => void people.loadMore()} />
        )}
        <PeopleState results={results} />
      </PullSpace>
    </div>
  );
});

/** What the list says below its people, or in place of them. */
const PeopleState = observer(({ results: { allPeople: people } }: { results: SearchResults }) => {
  if (people.items.length > 0) return <ListEnd posts={people} endText="暂时没有更多了～" />;
  if (people.hasFailed)
    return <LoadFailed error={people.error} onRetry={() => void people.retry()} />;
  if (people.isEmpty) return <NothingFound text={PEOPLE.nothing} />;
  return (
    <p className={styles.loading}>
      <Spinner size={24} />
    </p>
  );
});
