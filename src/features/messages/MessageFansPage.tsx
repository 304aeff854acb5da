/*
 * Lists new followers, each with a button to follow back, and offers people to follow below them.
 * Followers and suggestions load independently; the panel waits until both the follower list is
 * complete and there is someone to suggest. Closing it hides it for as long as the page stays
 * mounted.
 */
import type { MessageApiRecord } from "../../api/MessageApiRecord";
import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { FollowButton } from "../../posts/people/FollowButton";
import { openPersonPage } from "../../posts/people/openPersonPage";
import { FollowRecommendationPanel } from "../../posts/people/FollowRecommendationPanel";
import { RecommendedPeople } from "../../posts/people/RecommendedPeople";
import { NoticeList } from "./components/NoticeList";
import { NoticeRow } from "./components/NoticeRow";
import { createNoticeList } from "./noticeLists";

const SUGGESTIONS = { place: "newFans", size: 10, nameless: "推荐用户" } as const;

export const MessageFansPage = observer(({ highlightId }: { highlightId: string }) => {
  const [list] = useState(() => createNoticeList("fans"));
  const [people] = useState(() => new RecommendedPeople(SUGGESTIONS));
  const [isOffering, setOffering] = useState(true);
  // `void` keeps the promise from being returned to React, which would take it for a cleanup
  // function.
  useEffect(() => void people.show(), [people]);
  // Shows suggestions only once all followers are loaded. More followers would push them down under the
  // finger.
  const hasRoom = !list.hasMore && people.list.items.length > 0;

  return (
    <NoticeList
      title="新增粉丝"
      list={list}
      emptyText="暂无新增粉丝"
      highlightId={highlightId}
      Row={FanRow}
    >
      {isOffering && hasRoom && (
        <FollowRecommendationPanel
          people={people}
          noBio="发现更多有趣的人"
          onClose={() => setOffering(false)}
        />
      )}
    </NoticeList>
  );
});

/**
 * The notice's user is the new follower, so a tap on the row opens their page and the button
 * follows that same person. The deed is fixed here; the notice's title is not used.
 */
function FanRow({ notice }: { notice: MessageApiRecord }) {
  const { userId, userName, avatarUrl } = notice;
  return (
    <NoticeRow
      notice={notice}
      deed="开始关注你了"
      initial="粉"
      onTap={() => openPersonPage({ id: userId, name: userName, avatarUrl })}
      end={<FollowButton userId={userId} name={userName} invitation="回关" isFinal isAnnounced />}
    />
  );
}
