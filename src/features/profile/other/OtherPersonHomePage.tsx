/*
 * Shows another person's profile, and sends people who open their own ID to `/my/profile` instead.
 * The outer component settles whose ID it is and whether there is one at all, so the inner
 * component creates a controller only for somebody else's ID. That controller supplies the
 * profile, the list of works and any failure, and the toolbar, header and grid all draw on it.
 */
import { observer } from "mobx-react-lite";
import { useCallback, useEffect, useMemo } from "react";
import { isGone, messageOf } from "../../../api/ApiError";
import { isMe } from "../../../api/isMe";
import type { KnownPerson } from "../../../api/Person";
import { usePage, usePageController, useReturn } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { WaterfallCard } from "../../../posts/card/WaterfallCard";
import { GridCards } from "../../../posts/grid/GridCards";
import { lostPeople } from "../../../posts/people/lostPeople";
import { openPost } from "../../../posts/openPost";
import type { Post } from "../../../posts/Post";
import type { CardPlace } from "../../../services/analytics/PostCardAnalytics";
import { LoadFailed, NoData } from "../../../ui/NoData";
import { TitleBar } from "../../../ui/TitleBar";
import { CollapsingPage, type CollapsingTab } from "../frame/CollapsingPage";
import { ProfileBackground } from "../frame/ProfileBackground";
import { OtherPersonHeader } from "./OtherPersonHeader";
import { OtherPersonHomeController, titled } from "./OtherPersonHomeController";
import styles from "./OtherPersonHomePage.module.css";
import { OtherPersonToolbar } from "./OtherPersonToolbar";

/**
 * Lives outside the components, so it stays the same object across renders and can be left out of
 * the dependency lists below.
 */
const PLACE: CardPlace = { position: "other_person_home" };

interface Props {
  userId: string;
  /** Used until the profile is loaded. */
  known?: KnownPerson | undefined;
}

export const OtherPersonHomePage = observer(({ userId, known }: Props) => {
  const page = usePage();
  const isOwn = isMe(userId);
  // Navigation is a side effect, so it waits until rendering is done. Until then the page shows an
  // empty `main`.
  useEffect(() => {
    if (isOwn) pages.replace(page, "/my/profile");
  }, [isOwn, page]);
  // Closes the page when its person is reported lost. React takes what `listen` returns as the
  // cleanup for a changed ID or an unmount.
  useEffect(() => lostPeople.listen((id) => id === userId && pages.remove(page)), [userId, page]);

  // This return has to stay below the effects, since hooks must run in the same order on each
  // render.
  if (isOwn) return <main className={styles.page} />;
  return userId ? (
    <Home userId={userId} known={known} />
  ) : (
    <Problem text="缺少用户ID，无法加载主页" />
  );
});

const Home = observer(({ userId, known }: Props) => {
  const page = usePage();
  const home = usePageController(() => new OtherPersonHomeController(page, userId, known));
  const { works, profile, failure } = home;
  useReturn(() => void home.load());

  // Changes only together with `works`. A new function on each render would also renew `card` and
  // `tabs`, which depend on it.
  const open = useCallback(
    (post: Post) => {
      const sequel = { kind: "list", list: works } as const;
      void openPost({ post, place: PLACE, sequel, isFromAuthor: true });
    },
    [works],
  );
  const card = useCallback(
    (post: Post) => (
      <WaterfallCard item={post} title={titled(post).title} place={PLACE} onOpen={open} />
    ),
    [open],
  );
  // Read out of the profile so that the tabs depend on the number alone: a reloaded profile with
  // the same count leaves them as they are.
  const postCount = profile?.postCount;
  const tabs = useMemo(
    (): readonly CollapsingTab[] => [
      {
        title: "作品",
        count: postCount,
        list: works,
        build: (screen) => (
          <GridCards
            list={works}
            place={PLACE}
            screen={screen}
            card={card}
            face={titled}
            empty={<NoData text="暂无作品" />}
          />
        ),
      },
    ],
    [works, postCount, card],
  );

  // A person who is gone replaces the page even if the profile was loaded before, and there is no
  // retry.
  if (isGone(failure)) return <Problem text={messageOf(failure)} />;
  // Other failures fill the page only while there is no profile. Once one is loaded, a failed
  // refresh leaves it on display.
  if (failure && !profile)
    return (
      <Problem
        text="加载主页失败，请稍后重试"
        error={failure}
        onRetry={() => void home.refresh()}
      />
    );
  // With a single tab, the index stays at 0 and changes of it are ignored.
  return (
    <main className={styles.page} aria-label="个人主页">
      <CollapsingPage
        background={<ProfileBackground url={profile?.backgroundUrl} />}
        bar={<OtherPersonToolbar home={home} />}
        header={<OtherPersonHeader home={home} />}
        tabs={tabs}
        index={0}
        onIndexChange={() => {}}
        onRefresh={() => home.refresh()}
      />
    </main>
  );
});

interface ProblemProps {
  text: string;
  error?: unknown;
  onRetry?: () => void;
}

/**
 * The presence of `onRetry` selects the form with a retry. Without it, `error` is not shown.
 */
const Problem = ({ text, error, onRetry }: ProblemProps) => (
  <main className={styles.problem}>
    <TitleBar title="个人主页" />
    {onRetry ? <LoadFailed text={text} error={error} onRetry={onRetry} /> : <NoData text={text} />}
  </main>
);
