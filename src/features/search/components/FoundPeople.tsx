import { useEffect } from "react";
import { isMe } from "../../../api/isMe";
import { FollowButton } from "../../../posts/people/FollowButton";
import { PersonRow } from "../../../posts/people/PersonRow";
import { PagedView } from "../../../ui/PagedView";
import { PEOPLE, type SearchKind } from "../searchKinds";
import type { SearchResults } from "../SearchResults";
import styles from "./FoundPeople.module.css";
import { NothingFound } from "./NothingFound";

interface Props {
  results: SearchResults;
  kind: SearchKind;
}

export function FoundPeople({ results: { allPeople }, kind }: Props) {
  useEffect(() => void allPeople.refresh(), [allPeople]);

  return (
    <PagedView
      list={allPeople}
      empty={<NothingFound text={PEOPLE.nothing} />}
      endText="暂时没有更多了～"
    >
      {(people) => (
        <ul className={styles.people}>
          {people.map(({ fansCount = "--", ...person }) => (
            <PersonRow key={person.id} person={person} noBio={kind.noBio}>
              {kind.showsOwnFans && isMe(person.id) ? (
                <span className={styles.fans}>粉丝 {fansCount}</span>
              ) : (
                <FollowButton userId={person.id} name={person.name} invitation="+ 关注" />
              )}
            </PersonRow>
          ))}
        </ul>
      )}
    </PagedView>
  );
}
